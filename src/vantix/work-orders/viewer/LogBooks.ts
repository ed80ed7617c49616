import { isSameId } from '@/common/format/lookupMaps'
import { Controller } from '@/common/screen/Controller'
import { getRowsIfList } from '@/common/screen/LoadedRecord'
import { FormService } from '@/vantix/api/FormService'
import { isIotSuccess } from '@/vantix/api/IotService'
import type { EntrySaveResult } from '@/vantix/log-books/AddLogController'
import { timestamp } from '@/vantix/frame/display'
import { parseForm, type PPMForm, type StoredForm } from '@/vantix/records/form'
import { parseStoredList } from '@/vantix/records/node'
import type { ViewerContext } from './ViewerContext'
import { parseLogResults, type LogResults } from './storedJson'

/** The log books in which a work order requires an entry, and the result of each entry. */
export class LogBooks extends Controller {
  /** Undefined until they are loaded. */
  forms?: PPMForm[]
  /** The ids of the log books that were requested. If `forms` has no form for such an id, the log book was deleted. */
  private requestedIds: number[] = []

  constructor(private readonly viewer: ViewerContext) {
    super()
  }

  /** The ids of the work order's log books. After `load()`, deleted log books are left out. */
  get requiredIds(): number[] {
    const wasRequested = (id: number) => this.requestedIds.some((requestedId) => isSameId(requestedId, id))
    const isNotDeleted = (id: number) => !wasRequested(id) || this.forms?.some((form) => isSameId(form.id, id))
    return parseStoredList(this.viewer.wo._log_forms).filter(isNotDeleted)
  }

  get resultsByFormId(): LogResults {
    return parseLogResults(this.viewer.wo)
  }

  async load(): Promise<void> {
    const form_ids = parseStoredList(this.viewer.wo._log_forms)
    if (!form_ids.length) return
    const forms = getRowsIfList<StoredForm>(
      await this.getResultIfLatest('forms', FormService.getFormsByIds({ form_ids })),
    )
    if (forms) Object.assign(this, { forms: forms.map(parseForm), requestedIds: form_ids })
  }

  saveEntryResult({ response, form, data }: EntrySaveResult): Promise<boolean> {
    const result = { status: isIotSuccess(response), response, data }
    return this.viewer.updateObject({ _log_forms_response: { ...this.resultsByFormId, [form.id]: result } })
  }

  getLabelledValues({ id, fields }: PPMForm): [label: string, value: string][] {
    const values = this.resultsByFormId[id]?.data ?? {}
    return fields.flatMap(({ col_name, name, type }) => {
      const value = String(values[col_name] ?? '')
      return value ? [[name, type.startsWith('date') ? timestamp(value, 'DD MMM, h:mm A') : value]] : []
    })
  }
}
