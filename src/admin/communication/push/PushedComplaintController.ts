import type { Complaint } from '@/common/complaints/complaintRecord'
import { encodedPath } from '@/common/http/address'
import { ComplaintController } from '@/admin/help-desk/complaints/ComplaintController'
import type { LoginController } from '@/admin/shell/LoginController'

/** The help desk's operations over a list of one complaint. */
export class PushedComplaintController extends ComplaintController {
  constructor(
    shell: LoginController,
    private readonly id: number | string,
  ) {
    super(shell)
  }

  get com(): Complaint | undefined {
    return this.data[0]
  }

  complaintDetails(): Promise<void> {
    return this.list({ path: encodedPath`complaintById/${this.id}` })
  }
}
