import { parseAmount } from '@/common/format/money'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { popupMsg } from '@/common/ui/messages'
import { colJC, colJCGST, type ReportRow } from './columns'
import { fillMissingDatesWithToday, toPeriodPath, type Period } from './period'

export const REPORT_STATUSES = ['Open', 'WIP', 'Closed', 'Hold', 'Reopen', 'Cancel']

/** The day on which GST replaced the service tax. */
const GST_START_DATE = '2017-07-01'

export type ReportSearch = Period & { unit?: string; statuses?: string[] }
export type ReportList = LoadedList<ReportRow, ReportSearch>

/** The service expects a comma after each status. The choice "Closed" also includes "Resolved". */
const formatStatusFilter = (chosenStatuses: string[] = []) =>
  REPORT_STATUSES.filter((status) => chosenStatuses.includes(status))
    .map((status) => (status === 'Closed' ? 'Closed,Resolved,' : `${status},`))
    .join('') || undefined

const createReportLoader = (path: string) => (search: ReportSearch) =>
  DataService.getRequest(path + toPeriodPath(search) + (search.unit ? encodedPath`/${search.unit}` : ''), {
    till_dated_status: formatStatusFilter(search.statuses),
  })

export class ComplaintReportController extends Controller {
  form: ReportSearch = { ...fillMissingDatesWithToday(), statuses: [] }
  jobcards: 'jobcards' | 'paid' | 'unpaid' = 'jobcards'

  readonly byDate: ReportList = this.addController(new LoadedList(createReportLoader('getComplaintReportsByDate')))
  readonly byStaff: ReportList = this.addController(
    new LoadedList(createReportLoader('getStaffComplaintReportsByDate')),
  )
  readonly comByNature: ReportList = this.addController(
    new LoadedList(createReportLoader('getNatureComplaintReportsByDate')),
  )
  readonly comByNatureAsOn: ReportList = this.addController(
    new LoadedList(createReportLoader('getNatureComplaintReportAsOn')),
  )
  readonly jobCards: ReportList = this.addController(
    new LoadedList(createReportLoader('getComplaintAndJobCardReportsByDate'), this.matchesCardFilter),
  )

  get cardColumns() {
    return (this.jobCards.lastRequest?.search ?? this.form).fromDate < GST_START_DATE ? colJC : colJCGST
  }

  /** If a unit is chosen, the reports by staff member and type stay empty, because the service has none for a unit. */
  async searchItems(): Promise<void> {
    const { unit, statuses } = this.form
    const period = fillMissingDatesWithToday(this.form)
    for (const list of [this.byStaff, this.comByNature]) list.clear()
    await Promise.all([
      this.byDate.load({ ...period, unit }),
      !unit && this.comByNature.load({ ...period, statuses }),
      !unit && this.byStaff.load(period),
    ])
  }

  async natureComplaintReportAsOnDate(): Promise<void> {
    await this.comByNatureAsOn.load(fillMissingDatesWithToday(this.form))
  }

  async searchJobCard(): Promise<void> {
    const isLoaded = await this.jobCards.load({ ...fillMissingDatesWithToday(this.form), unit: this.form.unit })
    if (isLoaded && !this.jobCards.rows.length) popupMsg({ info: LANG.MSG_NO_DATA })
  }

  private matchesCardFilter({ charge }: ReportRow): boolean {
    return this.jobcards === 'jobcards' || parseAmount(charge) > 0 === (this.jobcards === 'paid')
  }
}
