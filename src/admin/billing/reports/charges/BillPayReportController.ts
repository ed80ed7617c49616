import { charges } from '@/admin/books/charge'
import type { Cycle } from '@/admin/books/cycle'
import { BillingCycleService } from '@/admin/services/BillingCycleService'
import { formatPeriod } from '@/common/format/calendarDays'
import { today } from '@/common/format/dates'
import { encodedPath } from '@/common/http/address'
import { openWithSession } from '@/common/http/openWithSession'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { settings } from '@/common/settings'
import { validateForm, type Check } from '@/common/ui/inputs/checks'
import { getUnitPrefix } from '@/common/ui/inputs/unitChoice'
import type { Column } from '@/common/ui/lists/Column'
import { Pages } from '@/common/ui/lists/Pages'
import { describeLoadedPart } from '@/common/ui/lists/paging'
import { Table } from '@/common/ui/lists/Table'
import { BulkPreviewController } from '../bulk-preview/BulkPreviewController'
import { chooseLastMonth, monthIsChosen, monthOf, selectionInWords, describeUnits } from '../selection'
import { col, colAll, manyUnitsColumns, unitReportColumns } from './detailColumns'
import { loadReportPage, type PageFacts, type ReportSelection, type ReportType, type Run } from './reportRequests'
import type { ReportRow } from './reportRow'
import { ownLayout, societyColumns } from './societyColumns'
import { standardColumns } from './standardColumns'

const isByCharge = ({ report_type }: Run) => report_type === 'Bill' || report_type === 'Payment'

function checksOf(run: Run): Check[] {
  if (run.report_type === 'Summary')
    return [monthIsChosen(run), [run.isPreview && !getUnitPrefix(run.units), LANG.PREVIEW_NEEDS_CLUSTER, 'cluster']]
  const text = LANG.PLEASE_SELECT_AT_LEAST_FROM_DATETO_DATETYPE_AND_CLUSTER
  return [
    [!run.from_date, text, 'from_date'],
    [!run.to_date, text, 'to_date'],
  ]
}

/** A month's bills, or a period's bills, payments and notes, charge by charge. */
export class BillPayReportController extends Controller {
  billDetail: ReportSelection
  /** The selection of the report on show. */
  itemsHeading?: Run
  /** Of the chosen month, as a guide to the dates of a unit's report. */
  billCycle?: Cycle

  readonly pages = this.addController(new Pages<ReportRow, Run>(loadReportPage, { size: 20 }))
  readonly table: Table<ReportRow> = new Table(() => this.pages.rows.filter(this.isListed), { count: Infinity })
  readonly bulk = this.addController(new BulkPreviewController(() => this.billDetail))

  constructor(report_type: ReportType = 'Summary') {
    super()
    this.billDetail = { report_type, units: {}, billing_month: '', from_date: today(), to_date: today() }
  }

  get facts(): PageFacts {
    return (this.pages.metadata ?? {}) as PageFacts
  }

  get columns(): Column<ReportRow>[] {
    const { itemsHeading: run, facts } = this
    const { billCharges = [] } = facts
    if (!run) return []
    if (run.report_type === 'Summary') {
      const layout = ownLayout()
      return layout ? societyColumns(billCharges, layout) : standardColumns(billCharges, monthOf(run))
    }
    if (!isByCharge(run)) return run.units.unit ? col : colAll
    if (run.units.unit) return unitReportColumns(billCharges, this.pages.rows)
    return manyUnitsColumns(facts, this.pages.rows, run.report_type === 'Bill' ? 'cur' : 'rec')
  }

  get headingLines(): string[] {
    const run = this.itemsHeading
    if (!run) return []
    if (run.report_type === 'Summary') return [(run.isPreview ? `${LANG.PREVIEW}: ` : '') + selectionInWords(run)]
    const period = `${formatPeriod(run.from_date, run.to_date)}, ${describeUnits(run)}`
    const hasMixedTotals = isByCharge(run) && !run.units.unit && describeLoadedPart(this.pages)
    return hasMixedTotals ? [period, LANG.CHARGE_TOTALS_COVER_ALL_PAGES] : [period]
  }

  override async start(): Promise<void> {
    void this.latestResult('charges', charges.load())
    if (this.billDetail.report_type !== 'Summary') return this.search()
    const isOpening = await this.latestResult('month', chooseLastMonth(this.billDetail))
    if (isOpening && !this.itemsHeading) await this.search()
  }

  search(): Promise<void> {
    return this.run({ ...this.billDetail })
  }

  itsPreview(): Promise<void> {
    return this.run({ ...this.billDetail, report_type: 'Summary', isPreview: true })
  }

  getOustanding(): void {
    openWithSession(`${settings.SERVER_URL}exportoutstanding`)
  }

  private async run(run: Run): Promise<void> {
    if (!validateForm(checksOf(run))) return
    this.pages.clear()
    this.table.sort = undefined
    this.itemsHeading = run
    await Promise.all([this.pages.search(run), this.loadCycle(run)])
  }

  private async loadCycle(run: Run): Promise<void> {
    this.cancelPending('cycle')
    this.billCycle = undefined
    if (run.report_type === 'Summary' || !run.units.unit || !run.billing_month) return
    const cycle = await this.latestResult(
      'cycle',
      BillingCycleService.getBillCycle(encodedPath`getBillingCycle/${monthOf(run)}`),
    )
    if (cycle) this.billCycle = cycle
  }

  private isListed(row: ReportRow): boolean {
    const run = this.itemsHeading
    if (!run || !isByCharge(run)) return true
    return Boolean(run.units.unit ? (row.bill ?? row.item_payment) : row.currentCharges)
  }
}
