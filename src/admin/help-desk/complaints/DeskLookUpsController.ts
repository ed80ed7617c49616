import type { Area, Nature, StaffMember, StatusCount } from '@/common/complaints/complaintRecord'
import { decodedList } from '@/common/format/decoded'
import { arrayToJson } from '@/common/format/lookupMaps'
import { DataService } from '@/common/http/DataService'
import { isList, isNoError, rowsOf, saysNone } from '@/common/http/reply'
import { appCache } from '@/common/society/appCache'
import { addConstantByType, type Names } from '@/common/society/globalCons'
import { Screen } from '@/admin/shell/Screen'
import { complaintCount, type Counts } from './counts'

interface CountReply {
  countByStatus?: StatusCount[]
}

interface LookUps {
  complaintTypeList?: Nature[]
  allComplaintCount?: CountReply
  staffTypeList?: { id: number; name: string }[]
  allStaff?: StaffMember[]
}

/** The natures, areas, staff types and counts that the help desk's screens and dialogs share. */
export class DeskLookUpsController extends Screen {
  allComplaintType: Nature[] = []
  /** The service has answered that there are no natures yet. */
  hasNoNatures = false
  commonArea: Area[] = []
  /** Staff types by id. */
  stfType: Names = {}
  /** Missing until it has arrived. */
  count?: Counts

  override start(): void {
    void this.allComplaintCountAndTypeList()
    void this.getAllCustomAndCommonArea()
  }

  async allComplaintCountAndTypeList(): Promise<void> {
    const request = DataService.getRequest<LookUps>('allComplaintCountAndTypeList')
    const reply = await this.read('lookUps', request, { accepted: (reply) => isNoError(reply) || saysNone(reply) })
    if (!reply) return
    const staffTypeList = decodedList(reply.staffTypeList)
    this.allComplaintType = decodedList(reply.complaintTypeList)
    this.hasNoNatures = !this.allComplaintType.length
    addConstantByType(this.allComplaintType, 'complainttype', 'id')
    this.stfType = arrayToJson(staffTypeList)
    this.takeCounts(reply.allComplaintCount)
    // Kept for the other screens of the page.
    if (staffTypeList.length) appCache.put('stafftype', staffTypeList)
    if (this.hasPermission('SFD', 'R')) addConstantByType(decodedList(reply.allStaff), 'groundstaff', 'user_id')
  }

  async getComplaintCount(): Promise<void> {
    this.takeCounts(await this.newest('count', DataService.getRequest<CountReply>('allComplaintCount')))
  }

  async getAllCustomAndCommonArea(): Promise<void> {
    const request = DataService.getRequest('getAllCustomAndCommonArea')
    const reply = await this.read('areas', request, { accepted: isList, kind: 'warning', place: 'panel' })
    if (!reply) return
    this.commonArea = rowsOf<Area>(reply).rows.filter(({ type }) => type === 'commonarea')
  }

  private takeCounts(reply?: CountReply): void {
    if (reply?.countByStatus) this.count = complaintCount(decodedList(reply.countByStatus))
  }
}
