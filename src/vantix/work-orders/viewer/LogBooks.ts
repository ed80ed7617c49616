import { isSameId } from '@/common/format/lookupMaps'
import { Controller } from '@/common/screen/Controller'
import { getRowsIfList } from '@/common/screen/Loaded'
import { FormService } from '@/vantix/api/FormService'
import { isIotSuccess } from '@/vantix/api/IotService'
import type { EntrySaveResult } from '@/vantix/log-books/AddLogController'
import { timestamp } from '@/vantix/frame/display'
import { parseForm, type PPMForm, type StoredForm } from '@/vantix/records/form'
import { parseStoredList } from '@/vantix/records/node'
import type { ViewerContext } from './OpenOrder'
import { parseLogResults, type LogResults } from './storedJson'

/** The log books that a work order wants an entry in, and how each entry went. */
export class LogBooks extends Controller {
  /** Undefined until the service has handed them out. */
  forms?: PPMForm[]
  /** The ids that it answered with these. */
  private loadedIds: number[] = []

  constructor(private readonly viewer: ViewerContext) {
    super()
  }

  /** Those of the work order, without books that are no longer there. One that has not loaded yet counts as not filled. */
  get requiredIds(): number[] {
    const wasRequested = (id: number) => this.loadedIds.some((loadedId) => isSameId(loadedId, id))
    const isNotDeleted = (id: number) => !wasRequested(id) || this.forms?.some((form) => isSameId(form.id, id))
    return parseStoredList(this.viewer.wo._log_forms).filter(isNotDeleted)
  }

  get results(): LogResults {
    return parseLogResults(this.viewer.wo)
  }

  async load(): Promise<void> {
    const form_ids = parseStoredList(this.viewer.wo._log_forms)
    if (!form_ids.length) return
    const forms = getRowsIfList<StoredForm>(await this.latestResult('forms', FormService.getFormsByIds({ form_ids })))
    if (forms) Object.assign(this, { forms: forms.map(parseForm), loadedIds: form_ids })
  }

  saveResult({ response, form, data }: EntrySaveResult): Promise<boolean> {
    const result = { status: isIotSuccess(response), response, data }
    return this.viewer.updateObject({ _log_forms_response: { ...this.results, [form.id]: result } })
  }

  /** The values of a book's entry, with their labels. */
  getEntryValues({ id, fields }: PPMForm): [label: string, value: string][] {
    const values = this.results[id]?.data ?? {}
    return fields.flatMap(({ col_name, name, type }) => {
      const value = String(values[col_name] ?? '')
      return value ? [[name, type.startsWith('date') ? timestamp(value, 'DD MMM, h:mm A') : value]] : []
    })
  }
}
