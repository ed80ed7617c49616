import { isSameId } from '@/common/format/lookupMaps'
import { Controller } from '@/common/screen/Controller'
import { getRowsIfList } from '@/common/screen/Loaded'
import { FormService } from '@/vantix/api/FormService'
import { isIotSuccess } from '@/vantix/api/IotService'
import type { Submission } from '@/vantix/log-books/AddLogController'
import { timestamp } from '@/vantix/frame/display'
import { parseForm, type PPMForm, type StoredForm } from '@/vantix/records/form'
import { parseStoredList } from '@/vantix/records/node'
import type { OpenOrder } from './OpenOrder'
import { logResultsOf, type LogResults } from './storedJson'

/** The log books that a work order wants an entry in, and how each entry went. */
export class LogBooks extends Controller {
  /** Undefined until the service has handed them out. */
  forms?: PPMForm[]
  /** The ids that it answered with these. */
  private asked: number[] = []

  constructor(private readonly viewer: OpenOrder) {
    super()
  }

  /** Those of the work order, without books that are no longer there. One that has not loaded yet counts as not filled. */
  get ids(): number[] {
    const isAsked = (id: number) => this.asked.some((one) => isSameId(one, id))
    const isThere = (id: number) => !isAsked(id) || this.forms?.some((form) => isSameId(form.id, id))
    return parseStoredList(this.viewer.wo._log_forms).filter(isThere)
  }

  get results(): LogResults {
    return logResultsOf(this.viewer.wo)
  }

  async load(): Promise<void> {
    const form_ids = parseStoredList(this.viewer.wo._log_forms)
    if (!form_ids.length) return
    const forms = getRowsIfList<StoredForm>(await this.latestResult('forms', FormService.getFormsByIds({ form_ids })))
    if (forms) Object.assign(this, { forms: forms.map(parseForm), asked: form_ids })
  }

  record({ response, form, data }: Submission): Promise<boolean> {
    const result = { status: isIotSuccess(response), response, data }
    return this.viewer.updateObject({ _log_forms_response: { ...this.results, [form.id]: result } })
  }

  /** The values of a book's entry, with their labels. */
  logged({ id, fields }: PPMForm): [label: string, value: string][] {
    const values = this.results[id]?.data ?? {}
    return fields.flatMap(({ col_name, name, type }) => {
      const value = String(values[col_name] ?? '')
      return value ? [[name, type.startsWith('date') ? timestamp(value, 'DD MMM, h:mm A') : value]] : []
    })
  }
}
