import { watch } from 'vue'
import { ignoreFailure } from '@/common/http/quietly'
import { isNoError, parseListReply, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import type { PushNotification } from '@/common/phone/bridge'
import { onPageVisible } from '@/common/screen/onReturn'
import { toast } from '@/common/toast'
import type { StaffMember } from '@/admin/security/household-staff/staffMember'
import { screenHandover } from '@/admin/services/handOver'
import { createVisitAnswer } from '@/admin/services/visitAnswer'
import { visitorService } from '@/admin/services/visitorService'
import { AdminScreen } from '@/admin/shell/Screen'
import type { Visit } from '@/admin/security/visitors/visits/visit'
import { VisitActions } from '@/admin/security/visitors/visits/VisitActions'
import { PushedComplaintController } from './PushedComplaintController'

type Id = number | string
type Payload = NonNullable<PushNotification['payload']>
type PayloadData = NonNullable<Payload['additionalData']>['data']

const LOOKS_EVERY = 5000

/** Shows what an opened push message points to: a complaint, a visit or a member of the household staff. */
export class NotificationDetailsController extends AdminScreen {
  readonly visits: VisitActions = this.addController(
    new VisitActions({
      changed: this.visitChanged,
      texts: { accepted: LANG.VISIT_ACCEPTED, rejected: LANG.VISIT_REJECTED },
    }),
  )
  body?: string
  desk?: PushedComplaintController
  pass?: Visit
  staff?: StaffMember
  /** The person has done something about the visit, whatever its record says by then. */
  private hasActed = false

  override start(): void {
    this.onEnd(watch(() => this.pass?.id, this.visits.blockBriefly))
    this.onEnd(onPageVisible(this.reloadShownData))
    const isWaiting = () => this.pass && this.pass.allow == null && !this.pass.out_time && !this.hasActed
    this.shell.navigation.isScreenWaiting = () => this.loading || Boolean(isWaiting())
    // Somebody else at home may answer the gate. A hidden page is read again when it becomes visible.
    this.runRepeatedly(
      'look',
      LOOKS_EVERY,
      async () => void (!document.hidden && isWaiting() && (await this.reloadShownData())),
    )
    void this.modalSelector()
  }

  /** The visitor is still waiting, so a read that fails leaves the visit on view. */
  override async reloadShownData(): Promise<void> {
    super.reloadShownData()
    const request = this.pass && visitorService.get<ApiReply<Visit>>('getVisitById', { id: this.pass.id })
    const reply = request && (await this.latestResult('record', ignoreFailure(request)))
    if (reply?.data && isNoError(reply)) this.pass = reply.data
  }

  /** The message is removed as it is read, so that coming back here does not answer a visit a second time. */
  private async modalSelector(): Promise<void> {
    const { notification, action } = screenHandover.take('notification') ?? {}
    const data = notification?.payload?.additionalData?.data
    const isButton = action?.type === 1 && action.actionID
    this.body = notification?.payload?.body
    if (!isButton || !data?.id) return this.displayPayloadData(data)
    const answer = createVisitAnswer({ notification, action })
    if (!answer) return

    const visit = { id: answer.visitId }
    const isAnswered = await (answer.allow ? this.visits.accept(visit) : this.visits.reject(visit))
    // The visitor is still waiting, so the person gets the buttons to try again.
    if (!isAnswered) await this.visitorDetails(data.id)
  }

  private async displayPayloadData({ type, id }: PayloadData = {}): Promise<void> {
    if (!id) return
    if (type === 'COMPLAINT') await this.complaintDetails(id)
    if (type === 'VISIT') await this.visitorDetails(id)
    if (type === 'STAFF') await this.staffDetails(id)
  }

  private async complaintDetails(id: Id): Promise<void> {
    const desk = (this.desk = this.addController(new PushedComplaintController(this.shell, id)))
    desk.lookUps.start()
    const loaded = await this.latestResult(
      'complaint',
      desk.complaintDetails().then(() => desk),
    )
    if (!loaded || desk.com) return
    toast('error', desk.pages.reason ?? LANG.COMPLAINT_NOT_FOUND)
    await this.shell.navigation.changeModWithView('complaint')
  }

  private visitChanged(id: Id): Promise<void> {
    this.hasActed = true
    return this.visitorDetails(id)
  }

  private async visitorDetails(id: Id): Promise<void> {
    const request = visitorService.get<ApiReply<Visit>>('getVisitById', { id })
    this.pass = await this.recordOrLeave(request, ({ data }) => data, '/resident/pass')
  }

  private async staffDetails(id: Id): Promise<void> {
    const request = visitorService.get('getStaffDetailsById', { id })
    this.staff = await this.recordOrLeave(
      request,
      (reply) => parseListReply<StaffMember>(reply).rows[0],
      '/resident/user-staff',
    )
  }

  /** Loads the record. If that fails, says why and leaves for `list`, the screen that lists such records. */
  private async recordOrLeave<Reply, Found>(request: Promise<Reply>, take: (reply: Reply) => Found, list: string) {
    const outcome = await this.replyOrReason('record', request, (reply) => isNoError(reply) && Boolean(take(reply)))
    if (outcome?.reply) return take(outcome.reply)
    if (!outcome) return undefined
    toast('error', outcome.reason)
    await this.shell.navigation.route(list)
  }
}
