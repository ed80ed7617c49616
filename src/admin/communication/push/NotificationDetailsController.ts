import { watch } from 'vue'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { hasNoError, parseListReply, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import type { PushNotification } from '@/common/phone/bridge'
import { onPageVisible } from '@/common/screen/onPageVisible'
import { toast } from '@/common/toast'
import type { StaffMember } from '@/admin/security/household-staff/staffMember'
import { valuesForNextScreen } from '@/admin/services/valuesForNextScreen'
import { getVisitAnswer } from '@/admin/services/visitAnswer'
import { visitorService } from '@/admin/services/visitorService'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import type { Visit } from '@/admin/security/visitors/visits/visit'
import { VisitActions } from '@/admin/security/visitors/visits/VisitActions'
import { PushedComplaintController } from './PushedComplaintController'

type Id = number | string
type Payload = NonNullable<PushNotification['payload']>
type PayloadData = NonNullable<Payload['additionalData']>['data']

const VISIT_RELOAD_INTERVAL_MS = 5000

/** Shows what a push message is about: a complaint, a visit, or a member of the household staff. */
export class NotificationDetailsController extends AdminScreen {
  readonly visitActions: VisitActions = this.addController(
    new VisitActions({
      onVisitChanged: this.reloadVisit,
      texts: { accepted: LANG.VISIT_ACCEPTED, rejected: LANG.VISIT_REJECTED },
    }),
  )
  body?: string
  complaintController?: PushedComplaintController
  pass?: Visit
  staff?: StaffMember
  /** Whether the person has already answered or changed the visit. The loaded record may not contain that yet. */
  private hasHandledVisit = false

  override start(): void {
    this.onEnd(watch(() => this.pass?.id, this.visitActions.disableButtonsBriefly))
    this.onEnd(onPageVisible(this.reloadShownData))
    const isVisitorWaiting = () => this.pass && this.pass.allow == null && !this.pass.out_time && !this.hasHandledVisit
    this.shell.navigation.isScreenBusy = () => this.loading || Boolean(isVisitorWaiting())
    // Somebody else at home may answer the visit, so it is loaded regularly, but only while the page is visible.
    this.runRepeatedly(
      'look',
      VISIT_RELOAD_INTERVAL_MS,
      async () => void (!document.hidden && isVisitorWaiting() && (await this.reloadShownData())),
    )
    void this.modalSelector()
  }

  /** If the request fails, the visit stays on screen, because the visitor is still waiting. */
  override async reloadShownData(): Promise<void> {
    super.reloadShownData()
    const request = this.pass && visitorService.get<ApiReply<Visit>>('getVisitById', { id: this.pass.id })
    const reply = request && (await this.getResultIfLatest('record', ignoreFailure(request)))
    if (reply?.data && hasNoError(reply)) this.pass = reply.data
  }

  /**
   * Sends the answer if the person pressed a button in the push message. Otherwise shows the record. `take` removes the
   * message, so that the visit isn't answered again when this screen is opened again.
   */
  private async modalSelector(): Promise<void> {
    const { notification, action } = valuesForNextScreen.take('notification') ?? {}
    const data = notification?.payload?.additionalData?.data
    const hasPressedButton = action?.type === 1 && action.actionID
    this.body = notification?.payload?.body
    if (!hasPressedButton || !data?.id) return this.displayPayloadData(data)
    const answer = getVisitAnswer({ notification, action })
    if (!answer) return

    const visit = { id: answer.visitId }
    const isAnswered = await (answer.allow ? this.visitActions.accept(visit) : this.visitActions.reject(visit))
    // If the answer failed, the visitor is still waiting. The person can then try again with the visit's buttons.
    if (!isAnswered) await this.visitorDetails(data.id)
  }

  private async displayPayloadData({ type, id }: PayloadData = {}): Promise<void> {
    if (!id) return
    if (type === 'COMPLAINT') await this.complaintDetails(id)
    if (type === 'VISIT') await this.visitorDetails(id)
    if (type === 'STAFF') await this.staffDetails(id)
  }

  private async complaintDetails(id: Id): Promise<void> {
    const controller = (this.complaintController = this.addController(new PushedComplaintController(this.shell, id)))
    controller.lookUps.start()
    const loadedController = await this.getResultIfLatest(
      'complaint',
      controller.complaintDetails().then(() => controller),
    )
    if (!loadedController || controller.com) return
    toast('error', controller.pages.reason ?? LANG.COMPLAINT_NOT_FOUND)
    await this.shell.navigation.changeModWithView('complaint')
  }

  private reloadVisit(id: Id, isHandled: boolean): Promise<void> {
    this.hasHandledVisit ||= isHandled
    return this.visitorDetails(id)
  }

  private async visitorDetails(id: Id): Promise<void> {
    const request = visitorService.get<ApiReply<Visit>>('getVisitById', { id })
    this.pass = await this.loadRecordOrOpenList(request, ({ data }) => data, '/resident/pass')
  }

  private async staffDetails(id: Id): Promise<void> {
    const request = visitorService.get('getStaffDetailsById', { id })
    this.staff = await this.loadRecordOrOpenList(
      request,
      (reply) => parseListReply<StaffMember>(reply).rows[0],
      '/resident/user-staff',
    )
  }

  private async loadRecordOrOpenList<Reply, Found>(
    request: Promise<Reply>,
    getRecord: (reply: Reply) => Found,
    listPath: string,
  ) {
    const outcome = await this.getReplyOrFailureReason(
      'record',
      request,
      (reply) => hasNoError(reply) && Boolean(getRecord(reply)),
    )
    if (outcome?.reply) return getRecord(outcome.reply)
    if (!outcome) return undefined
    toast('error', outcome.reason)
    await this.shell.navigation.route(listPath)
  }
}
