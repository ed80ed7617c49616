import { Controller } from '@/common/screen/Controller'
import { LoadedRecord } from '@/common/screen/Loaded'
import { validateForm, type Check } from '@/common/ui/inputs/checks'
import type { Period } from './period'

interface Rules<Search, Reply, Value> {
  checks: (search: Search) => Check[]
  request: (search: Search) => Promise<Reply>
  /** Takes the result out of a reply. Where it finds none, the load has failed. */
  take: (reply: Reply) => Value | null | undefined
  /** The result where the service has nothing for the period. Without it, that is a failure. */
  whileNone?: Value
}

/** What the service works out for a period, with the form that asks for it. `ReportFrame` draws both. */
export class PeriodReport<Search extends Period, Reply, Value> extends Controller {
  /** What the result answers. The form may have been changed since. */
  asked?: Search
  readonly result: LoadedRecord<Reply, Value>

  constructor(
    public form: Search,
    private readonly rules: Rules<Search, Reply, Value>,
  ) {
    super()
    this.result = this.addController(new LoadedRecord(() => rules.request(this.asked!), rules.take, rules.whileNone))
  }

  change(form: Search): void {
    this.form = form
  }

  async show(): Promise<void> {
    if (!validateForm(this.rules.checks(this.form))) return
    this.asked = { ...this.form }
    await this.reload()
  }

  async reload(): Promise<void> {
    if (this.asked) await this.result.load()
  }
}
