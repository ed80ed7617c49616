import { currentTimestamp } from '@/common/format/dates'
import { findCurrentVersion } from '@/common/http/currentVersion'
import type { ApiReply } from '@/common/http/reply'
import type { RequestOptions } from '@/common/http/request'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { parseJsonFields, stringifyJsonFields } from '@/common/society/jsonFields'
import { WorkOrderService } from '../api/WorkOrderService'
import { ANSWER_OPTIONS, getOrCreateUnsentEntryStore, scheduleRetry, type UnsentEntry } from '../frame/unsent'
import { toStoredList, type Change } from '../records/node'
import type { WorkOrder, WorkOrderWithLinks } from '../records/workOrder'
import { isListChange, RecordEditor, type Edits } from '../viewer/RecordEditor'
import { notifyWorkOrderListeners } from './workOrderChanges'

/** The history and the log book results. Others may add entries, so the latest record is loaded before a save. */
const SHARED_JSON_KEYS = ['_uh', '_log_forms_response']

/** The log book results are parsed, so that they can be merged with results that other people save meanwhile. */
export const parseWorkOrder = ({ wo, assigned }: WorkOrderWithLinks): WorkOrder => ({
  ...parseJsonFields<WorkOrder>(wo, ['_log_forms_response']),
  Assigned: toStoredList((assigned ?? []).map(({ user_id }) => user_id)),
})

export function loadWorkOrder({ uuid }: Pick<WorkOrder, 'uuid'>): Promise<WorkOrder> {
  const request = WorkOrderService.getWoByUuid({ uuid }, ANSWER_OPTIONS)
  return findCurrentVersion<WorkOrderWithLinks>({ wo: { uuid } as WorkOrder }, request, ({ wo }) => wo.uuid).then(
    parseWorkOrder,
  )
}

function loadLatestRecordIfNeeded(record: WorkOrder, change?: Change<WorkOrder>): Promise<WorkOrder> | undefined {
  // `RecordEditor` calls this without a change to reload the record. That isn't needed, because the work order's viewer
  // reloads the record.
  if (!change) return undefined
  const needsLatest = isListChange(record, change) || SHARED_JSON_KEYS.some((key) => key in change)
  return needsLatest ? loadWorkOrder(record) : undefined
}

const sendUpdate = ({ uuid, ...change }: Change<WorkOrder>, options?: RequestOptions) =>
  WorkOrderService.updateWorkOrder(
    { uuid, ...stringifyJsonFields(change, ['_log_forms_response']), updated_at: currentTimestamp() },
    { ...ANSWER_OPTIONS, ...options },
  )

/** The unsaved edits of a work order. If it is open in several views, they share the edits. */
export const getWorkOrderEdits = (wo: WorkOrder) =>
  getOrCreateUnsentEntryStore(`order ${wo.uuid}`, () => new WorkOrderEdits(wo))

export class WorkOrderEdits extends Controller {
  readonly editor: RecordEditor<WorkOrder>
  private readonly user = getSignedInUser()
  /** The service refused some edits. The viewer then shows a button that sends them again. */
  hasRefusedEdits = false

  constructor(wo: WorkOrder) {
    super()
    this.editor = this.addController(
      new RecordEditor(wo, sendUpdate, this.notifyListsAfterSave, loadLatestRecordIfNeeded, scheduleRetry),
    )
  }

  get unsent(): UnsentEntry[] {
    const { unsavedKeys, editsToResend, record } = this.editor
    return unsavedKeys.map((key) => ({ name: record.Name, isWaiting: key in editsToResend }))
  }

  /** Shows the edits at once and sends them. Without `edits`, sends everything that is unsaved. */
  async saveEdits(edits?: Edits<WorkOrder>): Promise<boolean> {
    const isSaved = await this.editor.save(edits)
    this.updateHasRefusedEdits(isSaved)
    return isSaved
  }

  async resendWaitingEntries(): Promise<void> {
    const { editor } = this
    if (!Object.keys(editor.editsToResend).length || editor.isPending('save')) return
    const sendAutomatically = (change: Change<WorkOrder>) => sendUpdate(change, { isAutomatic: true })
    this.updateHasRefusedEdits(await editor.saveThenShowEdits(() => editor.editsToResend, sendAutomatically))
  }

  private updateHasRefusedEdits(isSaved: boolean): void {
    this.hasRefusedEdits = (!isSaved || this.hasRefusedEdits) && this.unsent.some(({ isWaiting }) => !isWaiting)
  }

  private notifyListsAfterSave(change: Change<WorkOrder>, { data }: ApiReply): void {
    const { record } = this.editor
    // Takes the time from the reply, because it is in UTC, as in loaded records. The time that we sent is local.
    const { updated_at } = (data ?? {}) as Partial<WorkOrder>
    if (updated_at) Object.assign(record, { updated_at, updated_by: this.user.id })
    notifyWorkOrderListeners({ action: change.Status ? 'moved' : 'edited', wo: { ...record } })
  }
}
