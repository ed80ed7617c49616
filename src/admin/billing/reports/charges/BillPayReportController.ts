/*
 * Checks the selection in the form, loads the matching report and derives its columns, heading and
 * listed rows. Searches and previews both go through `loadReport`, which stores the query in
 * `itemsHeading` before requesting rows. The columns, the heading and the row filter read that
 * stored query, not the form, so a date changed in the form takes effect only with the next
 * search. The charges and totals for the columns arrive as metadata of the loaded pages.
 */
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
import { getUnitNumberPrefix } from '@/common/ui/inputs/unitChoice'
import type { Column } from '@/common/ui/lists/Column'
import { Pages } from '@/common/ui/lists/Pages'
import { describeMissingRows } from '@/common/ui/lists/paging'
import { Table } from '@/common/ui/lists/Table'
import { BulkPreviewController } from '../bulk-preview/BulkPreviewController'
import { presetLatestMonth, createMonthCheck, getYearMonthDigits, describeSelection, describeUnits } from '../selection'
import { col, colAll, createManyUnitsColumns, createSingleUnitColumns } from './detailColumns'
import {
  loadReportPage,
  type ReportMetadata,
  type ReportSelection,
  type ReportType,
  type ReportQuery,
} from './reportRequests'
import type { ReportRow } from './reportRow'
import { getSocietyReportLayout, createSocietyColumns } from './societyColumns'
import { createStandardSummaryColumns } from './standardColumns'

/**
 * A summary is left out although it shows charges too, because its columns come from separate
 * layouts.
 */
const hasChargeColumns = ({ report_type }: ReportQuery) => report_type === 'Bill' || report_type === 'Payment'

/**
 * The first value of a check is true if the input is wrong. A summary needs a month, and a preview
 * needs units as well; the other reports need both dates.
 */
function createQueryChecks(query: ReportQuery): Check[] {
  if (query.report_type === 'Summary')
    return [
      createMonthCheck(query),
      [query.isPreview && !getUnitNumberPrefix(query.units), LANG.PREVIEW_NEEDS_CLUSTER, 'cluster'],
    ]
  const text = LANG.PLEASE_SELECT_AT_LEAST_FROM_DATETO_DATETYPE_AND_CLUSTER
  return [
    [!query.from_date, text, 'from_date'],
    [!query.to_date, text, 'to_date'],
  ]
}

/** Reports on the bills of one month, or on the bills, payments, and credit or debit notes of a period. */
export class BillPayReportController extends Controller {
  billDetail: ReportSelection
  /** The selection with which the shown report was loaded. */
  itemsHeading?: ReportQuery
  /** The chosen month's cycle, only for a report on one unit. The form shows its dates as a hint for the period. */
  billCycle?: Cycle

  readonly pages = this.addController(new Pages<ReportRow, ReportQuery>(loadReportPage, { size: 20 }))
  /**
   * The table sets no page limit of its own, because `pages` already fetches the rows in pages of
   * 20.
   */
  readonly table: Table<ReportRow> = new Table(() => this.pages.rows.filter(this.isListed), { pageSize: Infinity })
  /**
   * This has to be a function: field initializers run before the constructor body assigns
   * `billDetail`, so passing the value itself would pass undefined.
   */
  readonly bulkPreview = this.addController(new BulkPreviewController(() => this.billDetail))

  constructor(report_type: ReportType = 'Summary') {
    super()
    this.billDetail = { report_type, units: {}, billing_month: '', from_date: today(), to_date: today() }
  }

  get metadata(): ReportMetadata {
    return (this.pages.metadata ?? {}) as ReportMetadata
  }

  get columns(): Column<ReportRow>[] {
    const { itemsHeading: query, metadata } = this
    const { billCharges = [] } = metadata
    if (!query) return []
    if (query.report_type === 'Summary') {
      const layout = getSocietyReportLayout()
      return layout
        ? createSocietyColumns(billCharges, layout)
        : createStandardSummaryColumns(billCharges, getYearMonthDigits(query))
    }
    // Credit and debit notes have a single amount instead of charges, so their columns are fixed
    // lists.
    if (!hasChargeColumns(query)) return query.units.unit ? col : colAll
    if (query.units.unit) return createSingleUnitColumns(billCharges, this.pages.rows)
    // The last argument tells which kind of amount the service's totals stand for: billed in a
    // bill report, received in a payment report.
    return createManyUnitsColumns(metadata, this.pages.rows, query.report_type === 'Bill' ? 'cur' : 'rec')
  }

  get headingLines(): string[] {
    const query = this.itemsHeading
    if (!query) return []
    if (query.report_type === 'Summary')
      return [(query.isPreview ? `${LANG.PREVIEW}: ` : '') + describeSelection(query)]
    const period = `${formatPeriod(query.from_date, query.to_date)}, ${describeUnits(query)}`
    // The service's charge totals cover all pages, but the balance totals add up only the loaded
    // rows. The note is needed as long as rows are missing, and only for many units, as the
    // columns for one unit have no such totals.
    const hasMixedTotals = hasChargeColumns(query) && !query.units.unit && describeMissingRows(this.pages)
    return hasMixedTotals ? [period, LANG.CHARGE_TOTALS_COVER_ALL_PAGES] : [period]
  }

  override async start(): Promise<void> {
    void this.getResultIfLatest('charges', charges.load())
    if (this.billDetail.report_type !== 'Summary') return this.search()
    const isMonthPreset = await this.getResultIfLatest('month', presetLatestMonth(this.billDetail))
    // If a search was already made while the month was loading, its report must not be replaced.
    if (isMonthPreset && !this.itemsHeading) await this.search()
  }

  search(): Promise<void> {
    return this.loadReport({ ...this.billDetail })
  }

  /** Shows the summary of the bills that a bill run would create now. */
  itsPreview(): Promise<void> {
    // The flag is set only on the copy, so the next `search` shows existing bills again.
    return this.loadReport({ ...this.billDetail, report_type: 'Summary', isPreview: true })
  }

  /** Opens a file with the outstanding amounts of all units. */
  getOustanding(): void {
    openWithSession(`${settings.SERVER_URL}exportoutstanding`)
  }

  private async loadReport(query: ReportQuery): Promise<void> {
    // Returning before anything is cleared keeps the shown report in place when the form is
    // incomplete.
    if (!validateForm(createQueryChecks(query))) return
    // The old rows go before the new query is stored, as they would not fit its columns. The
    // sorting goes too, since the next report may not have the sorted column.
    this.pages.clear()
    this.table.sort = undefined
    this.itemsHeading = query
    await Promise.all([this.pages.search(query), this.loadCycleOfUnitReport(query)])
  }

  private async loadCycleOfUnitReport(query: ReportQuery): Promise<void> {
    // Cancelling comes first, even if no cycle is needed now, so that a late reply for an earlier
    // query can't set its cycle on this report.
    this.cancelReadsAndTimers('cycle')
    this.billCycle = undefined
    if (query.report_type === 'Summary' || !query.units.unit || !query.billing_month) return
    const cycle = await this.getResultIfLatest(
      'cycle',
      BillingCycleService.getBillCycle(encodedPath`getBillingCycle/${getYearMonthDigits(query)}`),
    )
    if (cycle) this.billCycle = cycle
  }

  /**
   * In a bill or payment report, a unit or record without charge data is left out. Summaries and
   * credit or debit notes list each row.
   */
  private isListed(row: ReportRow): boolean {
    const query = this.itemsHeading
    if (!query || !hasChargeColumns(query)) return true
    return Boolean(query.units.unit ? (row.bill ?? row.item_payment) : row.currentCharges)
  }
}
