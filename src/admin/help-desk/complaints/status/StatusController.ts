import { isResidentRole } from '@/admin/menu'
import type { LoginController } from '@/admin/shell/LoginController'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import type { Complaint } from '@/common/complaints/complaintRecord'
import { isFinished, getNextStatuses } from '@/common/complaints/statuses'
import { globalCons } from '@/common/society/globalCons'
import { isFlagSet } from '@/common/society/records'
import type { ComplaintUpdates, StatusHooks } from './ComplaintUpdates'

/** What the user may do with a stored complaint: update, resolve, rate, or close it with the resident's OTP. */
export class StatusController extends AdminScreen {
  private readonly isResident = isResidentRole(this.loggedinUser)
  private updatesController?: ComplaintUpdates

  constructor(
    shell: LoginController,
    private readonly hooks: StatusHooks & { getVisibleStatus: (complaint: Complaint) => string },
  ) {
    super(shell)
  }

  comStatus(complaint: Complaint): string[] {
    return getNextStatuses(this.hooks.getVisibleStatus(complaint), {
      constants: this.shell.society.society_const,
      configuration: globalCons.societyConfigurations,
      isResident: this.isResident,
      hasUpdateRight: (module) => this.hasPermission(module, 'U'),
    })
  }

  /** Staff may update even a closed complaint, for example to correct its charges. */
  get canUpdate(): boolean {
    return this.hasPermission('COM', 'U') && !this.isResident
  }

  /** The only update that residents can make is to mark a complaint as resolved, as long as it isn't finished. */
  canResolve({ status }: Complaint): boolean {
    return this.hasPermission('COM', 'U') && this.isResident && !isFinished(status)
  }

  canCloseWithOtp(complaint: Complaint): boolean {
    return isFlagSet(complaint.ask_otp) && this.canUpdate && this.comStatus(complaint).includes('Closed')
  }

  canRate(complaint: Complaint): boolean {
    return this.isResident && this.hooks.getVisibleStatus(complaint) === 'Closed' && !Number(complaint.rating)
  }

  async editComplaint(complaint: Complaint): Promise<void> {
    await (await this.loadUpdatesController())?.openUpdateDialog(complaint, () => this.comStatus(complaint))
  }

  async openResolveDialog(complaint: Complaint): Promise<void> {
    await (await this.loadUpdatesController())?.openResolveDialog(complaint)
  }

  async closeWithOtp(complaint: Complaint): Promise<void> {
    await (await this.loadUpdatesController())?.closeWithOtp(complaint)
  }

  async openRatingDialog(complaint: Complaint): Promise<void> {
    await (await this.loadUpdatesController())?.openRatingDialog(complaint)
  }

  private async loadUpdatesController(): Promise<ComplaintUpdates | undefined> {
    const module = await this.getResultIfLatest('forms', import('./ComplaintUpdates'))
    return module && (this.updatesController ??= this.addController(new module.ComplaintUpdates(this.hooks)))
  }
}
