import type { Complaint } from '@/common/complaints/complaintRecord'
import { encodedPath } from '@/common/http/address'
import { ComplaintController } from '@/admin/help-desk/complaints/ComplaintController'
import type { LoginController } from '@/admin/shell/LoginController'

/** The help desk's operations for a list that contains only the message's complaint. */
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
    return this.loadList({ path: encodedPath`complaintById/${this.complaintId}` })
  }
}
