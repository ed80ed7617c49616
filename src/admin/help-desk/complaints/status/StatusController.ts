import { livesHere } from '@/admin/menu'
import type { LoginController } from '@/admin/shell/LoginController'
import { Screen } from '@/admin/shell/Screen'
import type { Complaint } from '@/common/complaints/complaintRecord'
import { isOver, nextStatuses } from '@/common/complaints/statuses'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { globalCons } from '@/common/society/globalCons'
import { isSet } from '@/common/society/records'
import { confirmed } from '@/common/ui/dialogs/ask'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { passes } from '@/common/ui/inputs/checks'
import { getJobCards } from '../job-cards/jobCard'
import { cStatuses } from './statusRemarks'
import { updatedRecord, type Edits } from './updatedRecord'

interface Hooks {
  /** The status by which the user knows a complaint. */
  statusOf: (complaint: Complaint) => string
  /** The service has taken these fields. */
  accepted: (complaint: Complaint, fields: Partial<Complaint>) => void
  updated: (before: Complaint) => unknown
  rated: () => unknown
}

/** Moves a stored complaint on: the update form, the close with the resident's code, and the rating. */
export class StatusController extends Screen {
  private readonly isResident = livesHere(this.loggedinUser)

  constructor(
    shell: LoginController,
    private readonly hooks: Hooks,
  ) {
    super(shell)
  }

  comStatus(complaint: Complaint): string[] {
    return nextStatuses(this.hooks.statusOf(complaint), {
      constants: this.shell.society.society_const,
      configuration: globalCons.societyConfigurations,
      isResident: this.isResident,
      updates: (module) => this.hasPermission(module, 'U'),
    })
  }

  /** Staff may still correct the charges of a complaint whose status is final. */
  get mayUpdate(): boolean {
    return this.hasPermission('COM', 'U') && !this.isResident
  }

  /**
   * A resident's update is always sent as "Resolved", so it is offered under that name, until the complaint is over.
   */
  mayResolve({ status }: Complaint): boolean {
    return this.hasPermission('COM', 'U') && this.isResident && !isOver(status)
  }

  mayCloseWithOtp(complaint: Complaint): boolean {
    return isSet(complaint.ask_otp) && this.mayUpdate && this.comStatus(complaint).includes('Closed')
  }

  mayRate(complaint: Complaint): boolean {
    return this.isResident && this.hooks.statusOf(complaint) === 'Closed' && !Number(complaint.rating)
  }

  async editComplaint(complaint: Complaint): Promise<void> {
    void this.newest('remarks', cStatuses.load())
    const save = (edits: Edits) => this.updateComplaint(complaint, edits)
    await (await this.forms())?.askForUpdate(complaint, this.comStatus(complaint), save)
  }

  async resolve(complaint: Complaint): Promise<void> {
    const save = (edits: Edits) => this.updateComplaint(complaint, edits)
    await (await this.forms())?.askForFeedback(complaint, save)
  }

  async closeWithOtp(complaint: Complaint): Promise<void> {
    const save = (otp: string, force: boolean) => this.closeComplaint(complaint, otp, force)
    await (await this.forms())?.askForOtp(complaint, save)
  }

  async askForRating(complaint: Complaint): Promise<void> {
    const save = (rating: number) => this.rateComplaint(complaint, rating)
    await openDialog(() => import('./RateDialog.vue'), { number: complaint.com_no, save }, { size: 'sm' })
  }

  private forms() {
    return this.newest('forms', import('./statusForms'))
  }

  private async updateComplaint(complaint: Complaint, edits: Edits): Promise<boolean> {
    const status = edits.stat ?? complaint.status
    const isUnexplained = status === 'Closed' && (edits.remarks ?? '') === (complaint.remarks ?? '')
    if (isUnexplained && !(await this.hasJobCard(complaint)) && !(await confirmClosing(complaint))) return false

    const before = { ...complaint }
    const record = updatedRecord(complaint, edits, status)
    if (!(await this.put({ ...record, stat: edits.stat, stat1: before.status }))) return false
    this.hooks.accepted(complaint, record)
    this.hooks.updated(before)
    return true
  }

  private async hasJobCard({ id }: Complaint): Promise<boolean> {
    return Boolean((await this.read('jobCards', getJobCards(id)))?.cards?.length)
  }

  private async closeComplaint(complaint: Complaint, otp: string, force: boolean): Promise<boolean> {
    if (!passes([[!otp && !force, LANG.PLEASE_PROVIDE_OTP, 'otp']])) return false
    const proof = force ? { force_update: true, otp: undefined } : { otp }
    if (!(await this.put({ ...complaint, status: 'Closed', ...proof }))) return false
    this.hooks.accepted(complaint, { status: 'Closed' })
    return true
  }

  private async rateComplaint(complaint: Complaint, rating: number): Promise<boolean> {
    if (!(await this.put({ ...complaint, rating }, LANG.YOU_RATED_SUCCESSFULLY))) return false
    this.hooks.accepted(complaint, { rating })
    this.hooks.rated()
    return true
  }

  private put(record: object, success?: string): Promise<unknown> {
    return this.send('update', () => DataService.putRequest('updateComplaint', record), { success, place: 'snackbar' })
  }
}

const confirmClosing = ({ com_no }: Complaint) =>
  confirmed([`${LANG.NO_JOB_CARD_AVAILABLE_FOR} ${com_no}`, LANG.YOU_WANT_TO_CLOSE_THIS_COMPLAINT])
