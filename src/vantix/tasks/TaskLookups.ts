import { isSameId } from '@/common/format/lookupMaps'
import { containsList, parseListReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import type { Choice } from '@/common/ui/inputs/fields'
import { AssetService } from '../api/AssetService'
import { CustomFormService } from '../api/legacy/CustomFormService'
import { MasterTreeService } from '../api/legacy/MasterTreeService'
import { StaffService } from '../api/StaffService'
import { VendorService } from '../api/VendorService'
import type { Staff } from './records'

type Named = { id: number; name: string; location?: string; designation_name?: string }

const SOURCES = {
  assets: () => AssetService.getAllAssets(),
  taskChecklist: () => CustomFormService.getAllFormByType({ form_type: 'CHECKLIST' }),
  allStaff: () => StaffService.getAllStaff(),
  staffType: () => StaffService.getAllStaffType(),
  taskCategory: () => MasterTreeService.getCategoriesTypeWise({ type: 'TASK' }),
  taskVendors: () => VendorService.getAllVendors(),
  roles: () => StaffService.getAllRole(),
  empStatus: () => StaffService.getAllEmpStatus(),
}

export const byId = (rows: Named[]): Choice[] => rows.map(({ id, name }) => ({ value: id, label: name }))

export const byName = (rows: Named[]): Choice[] => rows.map(({ name }) => ({ value: name, label: name }))

export const isGroundStaff = () => getSignedInUser().role === 'groundstaff'

/** The lists that the task screens choose from. One that fails to load stays as it was. */
export class TaskLookups extends Controller {
  assets: Named[] = []
  taskChecklist: Named[] = []
  allStaff: Staff[] = []
  staffType: Named[] = []
  taskCategory: Named[] = []
  taskVendors: Named[] = []
  roles: Named[] = []
  empStatus: Named[] = []

  load(...names: (keyof typeof SOURCES)[]): void {
    for (const name of names) {
      void this.acceptedReply<unknown>(name, SOURCES[name](), { isAccepted: containsList }).then((reply) => {
        if (reply) Object.assign(this, { [name]: parseListReply(reply).rows })
      })
    }
  }

  get staffChoices(): Choice[] {
    return this.allStaff.map(({ user_id }) => ({ value: user_id, label: this.staffLabel(user_id) }))
  }

  staffLabel(userId?: number): string {
    const staff = this.staffOf(userId)
    const type = this.staffType.find(({ id }) => isSameId(id, staff?.staff_type))
    return staff && type ? `${staff.name} ( ${type.name} )` : (staff?.name ?? '')
  }

  /** Ground staff are only served their own tasks. */
  assigneeName(userId?: number): string | undefined {
    return isGroundStaff() ? getSignedInUser().name : this.staffOf(userId)?.name
  }

  /** Who writes and whom it concerns, for the service's messages. Null stands for a task that was taken from somebody. */
  people(userId?: number | null) {
    const staff = userId === null ? { name: null, phone_no: null } : this.staffOf(userId)
    return { updated_by: getSignedInUser().name, staff_name: staff?.name, staff_ph: staff?.phone_no }
  }

  private staffOf(userId?: number): Staff | undefined {
    return this.allStaff.find(({ user_id }) => isSameId(user_id, userId))
  }
}
