import { distinguishEqualLabels } from '@/common/format/distinguishEqualLabels'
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

type NamedRow = { id: number; name: string; location?: string; designation_name?: string }

const LIST_LOADERS = {
  assets: () => AssetService.getAllAssets(),
  taskChecklist: () => CustomFormService.getAllFormByType({ form_type: 'CHECKLIST' }),
  allStaff: () => StaffService.getAllStaff(),
  staffType: () => StaffService.getAllStaffType(),
  taskCategory: () => MasterTreeService.getCategoriesTypeWise({ type: 'TASK' }),
  taskVendors: () => VendorService.getAllVendors(),
  roles: () => StaffService.getAllRole(),
  empStatus: () => StaffService.getAllEmpStatus(),
}

export const toChoicesById = (rows: NamedRow[]): Choice[] => rows.map(({ id, name }) => ({ value: id, label: name }))

export const toChoicesByName = (rows: NamedRow[]): Choice[] => rows.map(({ name }) => ({ value: name, label: name }))

export const isGroundStaff = () => getSignedInUser().role === 'groundstaff'

/** The lists for the select boxes of the task screens. If a list can't be loaded again, its old rows are kept. */
export class TaskLookups extends Controller {
  assets: NamedRow[] = []
  taskChecklist: NamedRow[] = []
  allStaff: Staff[] = []
  staffType: NamedRow[] = []
  taskCategory: NamedRow[] = []
  taskVendors: NamedRow[] = []
  roles: NamedRow[] = []
  empStatus: NamedRow[] = []

  loadLists(...names: (keyof typeof LIST_LOADERS)[]): void {
    for (const name of names) {
      void this.getAcceptedReply<unknown>(name, LIST_LOADERS[name](), { isAccepted: containsList }).then((reply) => {
        if (reply) Object.assign(this, { [name]: parseListReply(reply).rows })
      })
    }
  }

  get staffChoices(): Choice[] {
    const choices = this.allStaff.map(({ user_id, phone_no }) => ({
      value: user_id,
      label: this.getStaffLabel(user_id),
      getDetail: () => phone_no,
    }))
    return distinguishEqualLabels(choices)
  }

  getStaffLabel(userId?: number): string {
    const staff = this.findStaff(userId)
    const staffType = this.staffType.find(({ id }) => isSameId(id, staff?.staff_type))
    return staff && staffType ? `${staff.name} ( ${staffType.name} )` : (staff?.name ?? '')
  }

  /** Ground staff see only their own tasks, so the assignee is the signed-in user. */
  getAssigneeName(userId?: number): string | undefined {
    return isGroundStaff() ? getSignedInUser().name : this.findStaff(userId)?.name
  }

  /** The service names the author and the assignee in its messages. If `userId` is null, nobody is assigned. */
  getAuthorAndAssigneeFields(userId?: number | null) {
    const staff = userId === null ? { name: null, phone_no: null } : this.findStaff(userId)
    return { updated_by: getSignedInUser().name, staff_name: staff?.name, staff_ph: staff?.phone_no }
  }

  private findStaff(userId?: number): Staff | undefined {
    return this.allStaff.find(({ user_id }) => isSameId(user_id, userId))
  }
}
