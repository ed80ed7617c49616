import type { Complaint, StaffMember } from '@/common/complaints/complaintRecord'
import { decoded } from '@/common/format/decoded'
import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import type { Names } from '@/common/society/globalCons'
import { showDetail } from '@/common/ui/dialogs/details'

/** Shows who is assigned to a complaint. */
export class StaffDetailController extends Controller {
  constructor(private readonly lookUps: { stfType: Names }) {
    super()
  }

  async openStaffDetail({ staff_id }: Complaint): Promise<void> {
    const staff = await this.read('staffDetail', DataService.getRequest<StaffMember>(at`staffDetail/${staff_id!}`))
    if (!staff) return
    const shown = { ...staff, staff_type: this.lookUps.stfType[staff.staff_type ?? ''], custom: decoded(staff.custom) }
    const labels = { name: LANG.NAME, phone_no: LANG.PHONE_NO, staff_type: LANG.STAFF_TYPE, custom: LANG.DETAILS }
    await showDetail(LANG.STAFF_DETAIL, shown, labels)
  }
}
