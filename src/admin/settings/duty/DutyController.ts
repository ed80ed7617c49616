import type { StaffMember } from '@/common/complaints/complaintRecord'
import { arrayToJson } from '@/common/format/lookupMaps'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { containsList, hasNoError, parseListReply, getRowsOrThrow } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { appCache } from '@/common/society/appCache'
import { addConstantByType } from '@/common/society/globalCons'
import { chooseFromList } from '@/common/ui/dialogs/choose'

export type DutyStatus = 'EMPLOYED' | 'OFF-DUTY'
export type DutyRole = 'Staff' | 'Supervisor'

interface NamedRecord {
  id: number
  name: string
}

const ROLE_LABELS = { Staff: LANG.STAFF, Supervisor: LANG.SUPERVISOR }

const CHANGE_BY_CURRENT_STATUS = {
  EMPLOYED: { newStatus: 'OFF-DUTY', label: LANG.AS_OFF_DUTY },
  'OFF-DUTY': { newStatus: 'EMPLOYED', label: LANG.AS_ON_DUTY },
}

const loadRows = async <Row>(path: string) => getRowsOrThrow<Row>(await DataService.getRequest(path))

export class DutyController extends Controller {
  /** Lists the staff with this role and status, and changes the status of the chosen staff. */
  async openItemList(status: DutyStatus, role: DutyRole): Promise<void> {
    const staffRequest = DataService.getRequest(encodedPath`get${role}ByStatus/${status}`)
    const reply = await this.getAcceptedReply('list', staffRequest, {
      isAccepted: containsList,
      failureTone: 'warning',
    })
    if (!reply) return

    const chosenStaff = await chooseFromList({
      heading: `${LANG.UPDATE} ${ROLE_LABELS[role]} ${CHANGE_BY_CURRENT_STATUS[status].label}`,
      list: parseListReply<NamedRecord & { staff_type?: string | null }>(reply).rows,
      label: ({ name }) => name,
      detail: ({ staff_type }) => (staff_type ? `${LANG.STAFF_TYPE}: ${staff_type}` : undefined),
      pick: 'many',
      okLabel: LANG.UPDATE,
    })
    if (!chosenStaff?.length) return

    const body = { ids: chosenStaff.map(({ id }) => id), status: CHANGE_BY_CURRENT_STATUS[status].newStatus }
    const request = () => DataService.postRequest('updateStaffStatus', body)
    if (await this.sendWrite(`${role} ${status}`, request, { isAccepted: hasNoError })) await this.setStaffInCache()
  }

  /** Updates the ground staff in `appCache`, because screens that open later read it from there. */
  private async setStaffInCache(): Promise<void> {
    const staffTypes = appCache.loadOnce('stafftype', () => loadRows<NamedRecord>('getStaffTypeList'))
    const loaded = await this.getResultIfLatest(
      'staff',
      Promise.all([loadRows<StaffMember>('getAllStaff'), staffTypes]),
    )
    if (!loaded) return
    const [allStaff, typeRecords] = loaded
    const stfType = arrayToJson(typeRecords)
    const groundStaff = allStaff
      .filter(({ staff_type, group_name }) => staff_type && group_name === 'groundstaff')
      .map((member) => ({ ...member, staff_type: stfType[member.staff_type!] }))
    appCache.put('groundstaff', groundStaff)
    addConstantByType(groundStaff, 'groundstaff', 'user_id')
  }
}
