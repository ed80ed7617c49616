import type { StaffMember } from '@/common/complaints/complaintRecord'
import { arrayToJson } from '@/common/format/lookupMaps'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { containsList, isNoError, parseListReply, getRowsOrThrow } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { appCache } from '@/common/society/appCache'
import { addConstantByType } from '@/common/society/globalCons'
import { chooseFromList } from '@/common/ui/dialogs/choose'

export type DutyStatus = 'EMPLOYED' | 'OFF-DUTY'
export type DutyRole = 'Staff' | 'Supervisor'

interface Named {
  id: number
  name: string
}

const ROLES = { Staff: LANG.STAFF, Supervisor: LANG.SUPERVISOR }

/** Where the people of a list can be moved. */
const MOVES = {
  EMPLOYED: { to: 'OFF-DUTY', as: LANG.AS_OFF_DUTY },
  'OFF-DUTY': { to: 'EMPLOYED', as: LANG.AS_ON_DUTY },
}

const rows = async <Row>(path: string) => getRowsOrThrow<Row>(await DataService.getRequest(path))

/** Takes staff and supervisors off duty, and back on. */
export class DutyController extends Controller {
  async openItemList(status: DutyStatus, role: DutyRole): Promise<void> {
    const listing = DataService.getRequest(encodedPath`get${role}ByStatus/${status}`)
    const reply = await this.acceptedReply('list', listing, { isAccepted: containsList, failureTone: 'warning' })
    if (!reply) return

    const ticked = await chooseFromList({
      heading: `${LANG.UPDATE} ${ROLES[role]} ${MOVES[status].as}`,
      list: parseListReply<Named & { staff_type?: string | null }>(reply).rows,
      label: ({ name }) => name,
      detail: ({ staff_type }) => (staff_type ? `${LANG.STAFF_TYPE}: ${staff_type}` : undefined),
      pick: 'many',
      okLabel: LANG.UPDATE,
    })
    if (!ticked?.length) return

    const body = { ids: ticked.map(({ id }) => id), status: MOVES[status].to }
    const request = () => DataService.postRequest('updateStaffStatus', body)
    if (await this.sendWrite(`${role} ${status}`, request, { isAccepted: isNoError })) await this.setStaffInCache()
  }

  /** Refreshes the ground staff in `appCache`, from which screens that are opened later take them. */
  private async setStaffInCache(): Promise<void> {
    const types = appCache.loadOnce('stafftype', () => rows<Named>('getStaffTypeList'))
    const loaded = await this.latestResult('staff', Promise.all([rows<StaffMember>('getAllStaff'), types]))
    if (!loaded) return
    const stfType = arrayToJson(loaded[1])
    const groundStaff = loaded[0]
      .filter(({ staff_type, group_name }) => staff_type && group_name === 'groundstaff')
      .map((member) => ({ ...member, staff_type: stfType[member.staff_type!] }))
    appCache.put('groundstaff', groundStaff)
    addConstantByType(groundStaff, 'groundstaff', 'user_id')
  }
}
