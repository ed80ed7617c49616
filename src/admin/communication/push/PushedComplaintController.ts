import type { Complaint } from '@/common/complaints/complaintRecord'
import { encodedPath } from '@/common/http/address'
import { ComplaintController } from '@/admin/help-desk/complaints/ComplaintController'
import type { LoginController } from '@/admin/shell/LoginController'

/** Loads the complaint of a push message as a list with one entry, so that all actions of the help desk work for it. */
export class PushedComplaintController extends ComplaintController {
  constructor(
    shell: LoginController,
    private readonly complaintId: number | string,
  ) {
    super(shell)
  }

  get com(): Complaint | undefined {
    return this.data[0]
  }

  complaintDetails(): Promise<void> {
    return this.loadComplaintList({ path: encodedPath`complaintById/${this.complaintId}` })
  }
}
