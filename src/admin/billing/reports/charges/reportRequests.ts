import { charges, parseCharge, type Charge } from '@/admin/books/charge'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import {
  containsList,
  hasNoError,
  isSuccess,
  getReplyMessage,
  parseListReply,
  type ApiReply,
} from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import type { Display } from '@/common/screen/Display'
import { getPlanId } from '@/common/society/plan'
import { getRefusalReasons } from '@/common/society/refusalReasons'
import { findTower, getUnitNumberPrefix, getUsersFoundByServices } from '@/common/ui/inputs/unitChoice'
import { getYearMonthDigits, type MonthSelection } from '../selection'
import { parseReportRow, type ReportChargeAmounts } from './reportRow'
import { getSocietyReportLayout } from './societyColumns'

export const REPORT_NAMES = {
  Summary: LANG.BILL_SUMMARY,
  Bill: LANG.BILLS,
  Payment: LANG.PAYMENTS,
  Debit: LANG.DEBIT_NOTES,
  Credit: LANG.CREDIT_NOTES,
}

export type ReportType = keyof typeof REPORT_NAMES

export interface ReportSelection extends MonthSelection {
  report_type: ReportType
  from_date: string
  to_date: string
}

export interface ReportQuery extends ReportSelection {
  /** Whether the report shows the bills that a bill run would create now, instead of the existing ones. */
  isPreview?: boolean
}

/** What the reply for a page contains besides the rows. */
export type ReportMetadata = {
  billCharges?: readonly Charge[]
  /** The totals of all pages, by charge id. The service calculates them. */
  sum?: Record<number, ReportChargeAmounts | undefined>
  /** Why units are missing in a preview. */
  display?: Display
}

function getDetailsPath({ report_type, from_date, to_date, units }: ReportQuery, page: number, size: number): string {
  const unitPrefix = getUnitNumberPrefix(units)
  const scope = units.unit ? 'ByUnit' : unitPrefix ? 'LikeUnit' : 'BySociety'
  return (
    encodedPath`get${report_type}Details${scope}/${from_date}/${to_date}` +
    (unitPrefix && encodedPath`/${unitPrefix}`) +
    encodedPath`/${page}/${size}`
  )
}

function getSummaryPath(query: ReportQuery): string {
  const { tower, unit } = query.units
  const unitPrefix = getUnitNumberPrefix(query.units)
  // The person can choose a unit without choosing its tower, but the path needs both.
  const scope = unit
    ? encodedPath`/${tower ?? findTower(unit) ?? 'ALL'}/NULL/${unit}`
    : unitPrefix && encodedPath`/${unitPrefix}/bill`
  return encodedPath`billSummaryByBillingMonth/${getYearMonthDigits(query)}` + scope
}

function getPreviewProblems(reply: ApiReply): Display {
  if (reply.status === 'warning') return { multiError: getRefusalReasons(reply) }
  const billPrevError = getRefusalReasons({ data: reply.metadata?.errors })
  if (billPrevError.length) return { billPrevError }
  return reply.status === 'error' ? { error: getReplyMessage(reply) ?? LANG.COULD_NOT_LOAD } : {}
}

/** A preview has one page. If the service refuses it, the result is an empty list with the reasons as metadata. */
async function requestBillPreview(query: ReportQuery): Promise<ApiReply> {
  const body = {
    billing_cycle: getYearMonthDigits(query),
    user_ids: getUsersFoundByServices(query.units).map(({ id }) => id),
  }
  const planParameter = query.bill_type ? encodedPath`?bill_type=${query.bill_type}` : ''
  const reply = await DataService.postRequest(`generatePreviewBillsByUsers${planParameter}`, body)
  const isRefused = reply?.status === 'warning' || reply?.status === 'error'
  if (!isRefused && !containsList(reply)) return reply
  const data = isRefused ? [] : parseListReply(reply).rows
  return { status: 'success', data, metadata: { count: data.length, display: getPreviewProblems(reply) } }
}

function requestReportPage(query: ReportQuery, page_no: number, per_page: number): Promise<ApiReply> {
  if (query.isPreview) return requestBillPreview(query)
  if (query.report_type !== 'Summary') return DataService.getRequest(getDetailsPath(query, page_no, per_page))
  return DataService.getRequest(getSummaryPath(query), { page_no, per_page, bill_type: query.bill_type })
}

/** The charges that get columns. In a summary with the society's own layout, only the charges of the chosen plan. */
async function loadReportCharges({ report_type, bill_type }: ReportQuery): Promise<readonly Charge[]> {
  if (report_type === 'Debit' || report_type === 'Credit') return []
  if (report_type === 'Summary' && getSocietyReportLayout() && getPlanId(bill_type)) {
    const reply = await ignoreFailure(DataService.getRequest('getallchargesbybilltype', { bill_type }))
    const { rows } = parseListReply<object>(reply)
    if (isSuccess(reply) && rows.length) return rows.map(parseCharge)
  }
  return charges.load()
}

/** Loads a page and parses its rows. The metadata of the result is a `ReportMetadata`. */
export async function loadReportPage(query: ReportQuery, page: number, size: number): Promise<ApiReply> {
  const [reply, billCharges] = await Promise.all([requestReportPage(query, page, size), loadReportCharges(query)])
  // If the service finds no rows, it answers with an error that has no message.
  if (reply && !hasNoError(reply) && !getReplyMessage(reply)) return { status: 'success', data: [] }
  if (!containsList(reply)) return reply

  const rawRows = parseListReply<Record<string, unknown>>(reply).rows
  const data = rawRows.map(parseReportRow)
  // Without this error, a bill that can't be parsed would look like a bill without charges.
  if (query.report_type === 'Summary' && data.some(({ bill }, n) => !bill && rawRows[n]!.bill))
    return { status: 'error', message: LANG.SUMMARY_CANNOT_BE_DISPLAYED }
  return { status: 'success', data, metadata: { ...reply.metadata, billCharges } }
}
