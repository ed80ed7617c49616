import { isSameId } from '@/common/format/lookupMaps'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isSuccess, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { popupMsg } from '@/common/ui/messages'
import { hasMultipleMeters, type MeterStatus } from '../meterRecord'
import { getMeterRefusalReason } from '../meterReplies'
import type { MeterAction } from './actionLog'
import type { SwitchController } from './SwitchController'

interface LiveStatus {
  /** Any value except "completed" and "failed" means that the action is in progress. */
  status?: string
  meter?: MeterStatus
}

const POLL_INTERVAL_MS = 20_000
const MAX_POLLS_PER_ACTION = 10
/**
 * The app counts the "in progress" replies for all actions together. It stops polling the action that receives the
 * reply with this number, but continues to poll the others.
 */
const MAX_UNFINISHED_REPLIES = 20

const STATUS_CHECK_PATHS: Record<string, ((id: number) => string) | undefined> = {
  POWERCUT: (id) => encodedPath`meteraction/lateststatus?id=${id}`,
  POWERRESTORE: (id) => encodedPath`meteraction/lateststatus?id=${id}`,
  METER_RECHARGE: (id) => encodedPath`attemptrecharge?meter_action_id=${id}`,
  SEND_TOKEN: (id) => encodedPath`meteraction/updateaction?meter_action_id=${id}`,
}

/** The log of actions that were requested from meter vendors. The app can poll the status of chosen actions. */
export class ActionsController extends Controller {
  /** The actions whose status the app polls, by id. `polls` counts the requests. */
  readonly timeoutvar = new Map<number, { action: MeterAction; polls: number }>()
  readonly consoleOutput: { action: MeterAction; text: string }[] = []
  private actionLiveStatusCount = 0

  constructor(private readonly switchController: SwitchController) {
    super()
  }

  async openDataTableModal(): Promise<void> {
    const props = { checkStatus: this.checkLatestActionStatus }
    const action = await openDialog(() => import('./ActionLogDialog.vue'), props, { size: 'xl' })
    if (action) this.reinitiate(action)
  }

  async checkLatestActionStatus({ id, action }: MeterAction): Promise<unknown> {
    const path = STATUS_CHECK_PATHS[action ?? '']?.(id)
    const warning = LANG.APPLICABLE_TO_CHECK_LATEST_STATUS_FOR_POWERCUT_POWERRESTORE_AND_ATTEMPTS_RECHARGE
    if (!path) return popupMsg({ warning })
    return this.sendWrite(path, () => DataService.putMeterRequest(DataService.societyPath(path)), {
      failureText: getMeterRefusalReason,
    })
  }

  reinitiate(action: MeterAction): void {
    this.timeoutvar.set(action.id, { action, polls: 0 })
    this.runRepeatedly(`action ${action.id}`, POLL_INTERVAL_MS, () => this.getMeterActionStatus(action))
  }

  stopTimeoutvar(id: number): void {
    this.cancelReadsAndTimers(`action ${id}`)
    this.timeoutvar.delete(id)
  }

  /** A failed request counts towards `MAX_POLLS_PER_ACTION` too. The next poll tries again. */
  private async getMeterActionStatus(action: MeterAction): Promise<void> {
    const path = DataService.societyPath('actionlivestatus')
    const request = DataService.getMeterRequest<ApiReply<LiveStatus>>(path, { action_id: action.id })
    const outcome = await this.getReplyOrFailureReason(`action ${action.id}`, request, isSuccess)
    const polledAction = this.timeoutvar.get(action.id)
    if (!outcome || !polledAction) return

    const { status, meter } = outcome.reply?.data ?? {}
    if (status === 'failed') return this.stopPolling(action, LANG.THE_PROCESS_FAILED)
    if (status === 'completed') {
      this.stopPolling(action, LANG.THE_PROCESS_COMPLETED)
      return this.updateShownStatus(action, meter)
    }
    this.consoleOutput.push({ action, text: outcome.reason ?? LANG.THE_PROCESS_IS_IN_PROGRESS })
    const hasReachedReplyLimit = outcome.reply && ++this.actionLiveStatusCount === MAX_UNFINISHED_REPLIES
    if (++polledAction.polls === MAX_POLLS_PER_ACTION || hasReachedReplyLimit)
      this.stopPolling(action, LANG.NO_LONGER_FOLLOWED)
  }

  private stopPolling(action: MeterAction, finalMessage: string): void {
    this.consoleOutput.push({ action, text: finalMessage })
    this.stopTimeoutvar(action.id)
  }

  /**
   * Updates the status of the meter on screen. Loads it again if the reply has no status, or if the action doesn't say
   * which of the unit's meters it switched.
   */
  private async updateShownStatus({ unit_no, meter_type }: MeterAction, status?: MeterStatus): Promise<void> {
    const shownMeter = this.switchController.getShownMeter()
    if (!shownMeter || !isSameId(shownMeter.unit_no, unit_no)) return
    if (!status || (meter_type == null && hasMultipleMeters())) return this.switchController.getRealStatus(shownMeter)
    this.switchController.updateStatus({ unit_no: shownMeter.unit_no, METER_NO_TYPE: Number(meter_type ?? 0) }, status)
  }
}
