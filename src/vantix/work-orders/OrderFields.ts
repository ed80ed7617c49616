import { currentTimestamp } from '@/common/format/dates'
import { findCurrentVersion } from '@/common/http/current'
import type { ApiReply } from '@/common/http/reply'
import type { RequestOptions } from '@/common/http/request'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { parseJsonFields, stringifyJsonFields } from '@/common/society/jsonFields'
import { WorkOrderService } from '../api/WorkOrderService'
import { ANSWER, getUnsentKeeper, scheduleRetry, type Unsent } from '../frame/unsent'
import { toStoredList, type Change } from '../records/node'
import type { WorkOrder, WorkOrderBundle } from '../records/workOrder'
import { isListChange, RecordEditor, type Edits } from '../viewer/RecordEditor'
import { notifyWorkOrderListeners } from './news'

/** Several people add to these JSON texts, as they do to a list. */
const SHARED_TEXTS = ['_uh', '_log_forms_response']

/** Decoded, the outcomes of the log books can be told apart when somebody else's have come. */
export const orderIn = ({ wo, assigned }: WorkOrderBundle): WorkOrder => ({
  ...parseJsonFields<WorkOrder>(wo, ['_log_forms_response']),
  Assigned: toStoredList((assigned ?? []).map(({ user_id }) => user_id)),
})

export function readOrder({ uuid }: Pick<WorkOrder, 'uuid'>): Promise<WorkOrder> {
  const read = WorkOrderService.getWoByUuid({ uuid }, ANSWER)
  return findCurrentVersion<WorkOrderBundle>({ wo: { uuid } as WorkOrder }, read, ({ wo }) => wo.uuid).then(orderIn)
}

function latest(record: WorkOrder, change?: Change<WorkOrder>): Promise<WorkOrder> | undefined {
  // The viewer reads it again, too.
  if (!change) return undefined
  const restsOnOthers = isListChange(record, change) || SHARED_TEXTS.some((key) => key in change)
  return restsOnOthers ? readOrder(record) : undefined
}

const write = ({ uuid, ...change }: Change<WorkOrder>, options?: RequestOptions) =>
  WorkOrderService.updateWorkOrder(
    { uuid, ...stringifyJsonFields(change, ['_log_forms_response']), updated_at: currentTimestamp() },
    { ...ANSWER, ...options },
  )

/** An order's own fields. All its viewers share them. */
export const fieldsOf = (order: WorkOrder) => getUnsentKeeper(`order ${order.uuid}`, () => new OrderFields(order))

export class OrderFields extends Controller {
  readonly editor: RecordEditor<WorkOrder>
  private readonly user = getSignedInUser()
  /** Something was refused. */
  offersRetry = false

  constructor(order: WorkOrder) {
    super()
    this.editor = this.addController(new RecordEditor(order, write, this.saved, latest, scheduleRetry))
  }

  get unsent(): Unsent[] {
    const { unsavedKeys, lostEdits, record } = this.editor
    return unsavedKeys.map((key) => ({ name: record.Name, waits: key in lostEdits }))
  }

  /** Shows the edits at once and sends them; without any, sends again what could not be saved. */
  async update(edits?: Edits<WorkOrder>): Promise<boolean> {
    return this.noteRefusal(await this.editor.save(edits))
  }

  async sendAgain(): Promise<void> {
    const { editor } = this
    if (!Object.keys(editor.lostEdits).length || editor.isPending('save')) return
    const writeUnasked = (change: Change<WorkOrder>) => write(change, { isAutomatic: true })
    this.noteRefusal(await editor.saveChange(() => editor.lostEdits, writeUnasked))
  }

  private noteRefusal(isSaved: boolean): boolean {
    this.offersRetry = (!isSaved || this.offersRetry) && this.unsent.some(({ waits }) => !waits)
    return isSaved
  }

  private saved(change: Change<WorkOrder>, { data }: ApiReply): void {
    const { record } = this.editor
    // The service's stamp, which is in UTC like the loaded one; ours is local.
    const { updated_at } = (data ?? {}) as Partial<WorkOrder>
    if (updated_at) Object.assign(record, { updated_at, updated_by: this.user.id })
    notifyWorkOrderListeners({ what: change.Status ? 'moved' : 'edited', wo: { ...record } })
  }
}
