import type { Complaint } from '@/common/complaints/complaintRecord'
import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { LoadedList } from '@/common/ui/lists/LoadedList'

/** All the site's complaints that have one status. */
export class ComplaintsByStatus extends LoadedList<Complaint, string> {
  constructor() {
    super((status) => DataService.getRequest(at`complaintByStatus/${status}/false/false`))
  }

  get com_status(): string | undefined {
    return this.asked?.search
  }

  async getComplaintsByStatus(status: string): Promise<void> {
    await this.load(status)
  }

  emptyClosedComplaint(): void {
    this.clear()
  }

  /** For a host from which complaints are assigned. */
  assignComplaint(assigned: Complaint & { staff?: number }): void {
    const staff_id = assigned.staff ?? assigned.staff_id
    this.rows = this.rows.map((row) => (row.id === assigned.id ? { ...assigned, staff_id } : row))
  }
}
