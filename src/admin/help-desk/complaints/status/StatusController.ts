import { isResidentRole } from '@/admin/menu'
import type { LoginController } from '@/admin/shell/LoginController'
import { AdminScreen } from '@/admin/shell/Screen'
import type { Complaint } from '@/common/complaints/complaintRecord'
import { isFinished, getNextStatuses } from '@/common/complaints/statuses'
import { globalCons } from '@/common/society/globalCons'
import { isFlagSet } from '@/common/society/records'
import type { ComplaintUpdates, Hooks } from './ComplaintUpdates'

/** What a user may do to the status of a stored complaint: update it, close it with the resident's code, or rate it. */
export class StatusController extends AdminScreen {
  private readonly isResident = isResidentRole(this.loggedinUser)
  private updates?: ComplaintUpdates

  constructor(
    shell: LoginController,
    /** `statusOf`: the status by which the user knows a complaint. */
    private readonly hooks: Hooks & { statusOf: (complaint: Complaint) => string },
  ) {
    super(shell)
  }

  comStatus(complaint: Complaint): string[] {
    return getNextStatuses(this.hooks.statusOf(complaint), {
      constants: this.shell.society.society_const,
      configuration: globalCons.societyConfigurations,
      isResident: this.isResident,
      hasUpdateRight: (module) => this.hasPermission(module, 'U'),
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
    return this.hasPermission('COM', 'U') && this.isResident && !isFinished(status)
  }

  mayCloseWithOtp(complaint: Complaint): boolean {
    return isFlagSet(complaint.ask_otp) && this.mayUpdate && this.comStatus(complaint).includes('Closed')
  }

  mayRate(complaint: Complaint): boolean {
    return this.isResident && this.hooks.statusOf(complaint) === 'Closed' && !Number(complaint.rating)
  }

  async editComplaint(complaint: Complaint): Promise<void> {
    await (await this.forms())?.edit(complaint, () => this.comStatus(complaint))
  }

  async resolve(complaint: Complaint): Promise<void> {
    await (await this.forms())?.resolve(complaint)
  }

  async closeWithOtp(complaint: Complaint): Promise<void> {
    await (await this.forms())?.closeWithOtp(complaint)
  }

  async askForRating(complaint: Complaint): Promise<void> {
    await (await this.forms())?.askForRating(complaint)
  }

  private async forms(): Promise<ComplaintUpdates | undefined> {
    const loaded = await this.latestResult('forms', import('./ComplaintUpdates'))
    return loaded && (this.updates ??= this.addController(new loaded.ComplaintUpdates(this.hooks)))
  }
}
