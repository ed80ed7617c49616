import { Controller } from '@/common/screen/Controller'
import { LoadedRecord } from '@/common/screen/Loaded'
import { validateForm, type Check } from '@/common/ui/inputs/checks'
import type { Period } from './period'

interface ReportOptions<Search, Reply, Value> {
  createChecks: (search: Search) => Check[]
  request: (search: Search) => Promise<Reply>
  /** Takes the result out of a reply. Where it finds none, the load has failed. */
  getValue: (reply: Reply) => Value | null | undefined
  /** The result where the service has nothing for the period. Without it, that is a failure. */
  emptyValue?: Value
}

/** What the service works out for a period, with the form that asks for it. `ReportFrame` draws both. */
export class PeriodReport<Search extends Period, Reply, Value> extends Controller {
  /** What the result answers. The form may have been changed since. */
  lastSearch?: Search
  readonly result: LoadedRecord<Reply, Value>

  constructor(
    public form: Search,
    private readonly options: ReportOptions<Search, Reply, Value>,
  ) {
    super()
    this.result = this.addController(new LoadedRecord(() => options.request(this.lastSearch!), options.getValue, options.emptyValue))
  }

  setForm(form: Search): void {
    this.form = form
  }

  async search(): Promise<void> {
    if (!validateForm(this.options.createChecks(this.form))) return
    this.lastSearch = { ...this.form }
    await this.reload()
  }

  async reload(): Promise<void> {
    if (this.lastSearch) await this.result.load()
  }
}
