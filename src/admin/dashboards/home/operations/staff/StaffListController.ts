import type { Staff } from '@/admin/help-desk/ground-staff/staffRecord'
import { DataService } from '@/common/http/DataService'
import { LoadedList } from '@/common/ui/lists/LoadedList'

/**
 * Lists all staff, including administrators and supervisors, if at least one person is ground staff. Otherwise, the
 * list is empty.
 */
export class StaffListController extends LoadedList<Staff> {
  constructor() {
    super(
      () => DataService.getRequest('getAllStaff'),
      () => this.rows.some(({ group_name }) => group_name === 'groundstaff'),
    )
  }

  override start(): void {
    void this.load()
  }
}
