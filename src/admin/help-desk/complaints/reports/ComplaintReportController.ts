import { parseAmount } from '@/common/format/money'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { popupMsg } from '@/common/ui/messages'
import { colJC, colJCGST, type ReportRow } from './columns'
import { getPeriod, periodPath, type Period } from './period'

export const REPORT_STATUSES = ['Open', 'WIP', 'Closed', 'Hold', 'Reopen', 'Cancel']

/** The day on which GST replaced the service tax. */
const GST_BEGAN = '2017-07-01'

export type ReportSearch = Period & { unit?: string; statuses?: string[] }
export type ReportList = LoadedList<ReportRow, ReportSearch>

/** The service wants a comma after each status, and counts a resolved complaint apart from the closed ones. */
const statusFilter = (ticked: string[] = []) =>
  REPORT_STATUSES.filter((status) => ticked.includes(status))
    .map((status) => (status === 'Closed' ? 'Closed,Resolved,' : `${status},`))
    .join('') || undefined

const report = (name: string) => (search: ReportSearch) =>
  DataService.getRequest(name + periodPath(search) + (search.unit ? encodedPath`/${search.unit}` : ''), {
    till_dated_status: statusFilter(search.statuses),
  })

/** Complaints counted by day, staff member and nature, and the job cards with their charges. */
export class ComplaintReportController extends Controller {
  form: ReportSearch = { ...getPeriod(), statuses: [] }
  jobcards: 'jobcards' | 'paid' | 'unpaid' = 'jobcards'

  readonly byDate: ReportList = this.addController(new LoadedList(report('getComplaintReportsByDate')))
  readonly byStaff: ReportList = this.addController(new LoadedList(report('getStaffComplaintReportsByDate')))
  readonly comByNature: ReportList = this.addController(new LoadedList(report('getNatureComplaintReportsByDate')))
  readonly comByNatureAsOn: ReportList = this.addController(new LoadedList(report('getNatureComplaintReportAsOn')))
  readonly cards: ReportList = this.addController(
    new LoadedList(report('getComplaintAndJobCardReportsByDate'), this.isWanted),
  )

  get cardColumns() {
    return (this.cards.lastRequest?.search ?? this.form).fromDate < GST_BEGAN ? colJC : colJCGST
  }

  /** The reports by staff and by nature cannot be narrowed to a unit, so they stay empty when one is chosen. */
  async searchItems(): Promise<void> {
    const { unit, statuses } = this.form
    const period = getPeriod(this.form)
    for (const list of [this.byStaff, this.comByNature]) list.clear()
    await Promise.all([
      this.byDate.load({ ...period, unit }),
      !unit && this.comByNature.load({ ...period, statuses }),
      !unit && this.byStaff.load(period),
    ])
  }

  async natureComplaintReportAsOnDate(): Promise<void> {
    await this.comByNatureAsOn.load(getPeriod(this.form))
  }

  async searchJobCard(): Promise<void> {
    const arrived = await this.cards.load({ ...getPeriod(this.form), unit: this.form.unit })
    if (arrived && !this.cards.rows.length) popupMsg({ info: LANG.MSG_NO_DATA })
  }

  private isWanted({ charge }: ReportRow): boolean {
    return this.jobcards === 'jobcards' || parseAmount(charge) > 0 === (this.jobcards === 'paid')
  }
}
