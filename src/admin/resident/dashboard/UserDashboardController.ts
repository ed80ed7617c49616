import type { HouseRow } from '@/admin/accounting/statements/HouseStatementController'
import { Screen } from '@/admin/shell/Screen'
import { ActiveNotices } from '@/admin/unit-overview/base/ActiveNotices'
import { CommonDashboardController } from '@/admin/unit-overview/base/CommonDashboardController'
import { ComplaintsByStatus } from '@/admin/unit-overview/base/ComplaintsByStatus'
import { getComplaintType } from '@/admin/unit-overview/complaintTypes'
import type { Complaint } from '@/common/complaints/complaintRecord'
import { amount, money } from '@/common/format/money'
import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isList, rowsOf } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import type { Constant } from '@/common/society/records'
import { showDetail, showMessageOnly } from '@/common/ui/dialogs/details'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { allDetail, houseStatement, type Entry, type KeptRecords } from './keptRecords'
import { OwnMeterController } from './OwnMeterController'

const COMPLAINT_LABELS = {
  com_no: LANG.COMPLAINT_NO,
  status: LANG.STATUS,
  description: LANG.DESCRIPTION,
  staff_name: LANG.ASSIGNED_STAFF,
  remarks: LANG.REMARKS,
}

/** What a resident sees of the administration's home. */
export class UserDashboardController extends Screen {
  readonly base = this.has(new CommonDashboardController())
  readonly notices = this.has(new ActiveNotices())
  readonly meter = this.has(new OwnMeterController())
  readonly byStatus = this.has(new ComplaintsByStatus())
  readonly myComplaints = this.has(new LoadedList<Complaint>(() => DataService.getRequest('my/complaints')))
  readonly unitStatement = this.has(
    new LoadedList<HouseRow>(() => DataService.getRequest(at`houseStatement/${this.loggedinUser.flat_no ?? ''}`)),
  )

  get isResident(): boolean {
    return this.loggedinUser.role === 'resident'
  }

  get hasMeter(): boolean {
    return this.isResident && this.hasPermission('MTR', 'R')
  }

  get kept(): KeptRecords {
    return this.shell.vesqaDB ?? {}
  }

  get allcomplaints(): Complaint[] {
    return this.myComplaints.asked ? this.myComplaints.rows : (this.kept.complain ?? [])
  }

  get dashBCP() {
    return allDetail(this.kept)
  }

  /** The kept statement, until the service is asked for it. */
  get detail(): Entry[] {
    const { asked, rows } = this.unitStatement
    return asked ? rows.map((row) => ({ ...row, descr: row.description ?? '' })) : houseStatement(this.kept)
  }

  override start(): void {
    const { id, flat_no } = this.loggedinUser
    if (this.isResident) void this.base.unitSummary({ id, flat_no })
    if (this.hasMeter) this.meter.start()
    void this.newest('types', getComplaintType())
  }

  /** The ways in which the society takes payments. */
  async getBankAccounts(): Promise<void> {
    const reply = await this.read('options', DataService.getRequest('constantBySociety/paymentoption'), {
      accepted: isList,
    })
    if (!reply) return
    const options = rowsOf<Constant>(reply).rows.map(({ name }) => name)
    const due = amount(this.base.summary.userSummary?.bal_amt)
    const lines = [...(due > 0 ? [`${LANG.AMOUNT}: ${money(due)}`] : []), ...options]
    void showMessageOnly(LANG.WAYS_TO_PAY, options.length ? lines : [...lines, LANG.NO_RECORDS_FOUND])
  }

  async complaintDetail(comp_ids: number[]): Promise<void> {
    const reply = await this.read('details', DataService.postRequest('complaintsByIds', { comp_ids }))
    const [complaint] = rowsOf<Complaint>(reply).rows
    if (complaint) void showDetail(LANG.COMPLAINT_DETAILS, complaint, COMPLAINT_LABELS)
  }
}
