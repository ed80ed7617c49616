import { charges, parseCharge, type Charge } from '@/admin/books/charge'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/quietly'
import { containsList, isNoError, isSuccess, getReplyMessage, parseListReply, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import type { Display } from '@/common/screen/Display'
import { getPlanId } from '@/common/society/plan'
import { getRefusalReasons } from '@/common/society/reasonsOf'
import { findTower, getUnitPrefix, getChosenUnits } from '@/common/ui/inputs/unitChoice'
import { monthOf, type MonthSelection } from '../selection'
import { readReportRow, type Figures } from './reportRow'
import { ownLayout } from './societyColumns'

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

export interface Run extends ReportSelection {
  /** A summary of the bills that a run would make now. */
  isPreview?: boolean
}

/** What comes along with the rows of a page. */
export type PageFacts = {
  billCharges?: readonly Charge[]
  /** The service's totals of all pages, by charge id. */
  sum?: Record<number, Figures | undefined>
  /** Why a preview has left units out. */
  display?: Display
}

function detailsPath({ report_type, from_date, to_date, units }: Run, page: number, size: number): string {
  const like = getUnitPrefix(units)
  const scope = units.unit ? 'ByUnit' : like ? 'LikeUnit' : 'BySociety'
  return (
    encodedPath`get${report_type}Details${scope}/${from_date}/${to_date}` +
    (like && encodedPath`/${like}`) +
    encodedPath`/${page}/${size}`
  )
}

function summaryPath(run: Run): string {
  const { tower, unit } = run.units
  const like = getUnitPrefix(run.units)
  // A unit can be picked without its tower, but the path names both.
  const scope = unit
    ? encodedPath`/${tower ?? findTower(unit) ?? 'ALL'}/NULL/${unit}`
    : like && encodedPath`/${like}/bill`
  return encodedPath`billSummaryByBillingMonth/${monthOf(run)}` + scope
}

function previewProblems(reply: ApiReply): Display {
  if (reply.status === 'warning') return { multiError: getRefusalReasons(reply) }
  const billPrevError = getRefusalReasons({ data: reply.metadata?.errors })
  if (billPrevError.length) return { billPrevError }
  return reply.status === 'error' ? { error: getReplyMessage(reply) ?? LANG.COULD_NOT_LOAD } : {}
}

/** A preview is not paged. A refused one becomes an empty list, with the reasons in its metadata. */
async function preview(run: Run): Promise<ApiReply> {
  const body = { billing_cycle: monthOf(run), user_ids: getChosenUnits(run.units).map(({ id }) => id) }
  const plan = run.bill_type ? encodedPath`?bill_type=${run.bill_type}` : ''
  const reply = await DataService.postRequest(`generatePreviewBillsByUsers${plan}`, body)
  const isRefused = reply?.status === 'warning' || reply?.status === 'error'
  if (!isRefused && !containsList(reply)) return reply
  const data = isRefused ? [] : parseListReply(reply).rows
  return { status: 'success', data, metadata: { count: data.length, display: previewProblems(reply) } }
}

function ask(run: Run, page_no: number, per_page: number): Promise<ApiReply> {
  if (run.isPreview) return preview(run)
  if (run.report_type !== 'Summary') return DataService.getRequest(detailsPath(run, page_no, per_page))
  return DataService.getRequest(summaryPath(run), { page_no, per_page, bill_type: run.bill_type })
}

/** A society with a layout of its own is shown the chosen plan's charges only. */
async function chargesFor({ report_type, bill_type }: Run): Promise<readonly Charge[]> {
  if (report_type === 'Debit' || report_type === 'Credit') return []
  if (report_type === 'Summary' && ownLayout() && getPlanId(bill_type)) {
    const reply = await ignoreFailure(DataService.getRequest('getallchargesbybilltype', { bill_type }))
    const { rows } = parseListReply<object>(reply)
    if (isSuccess(reply) && rows.length) return rows.map(parseCharge)
  }
  return charges.load()
}

/** A page with its rows decoded and its `PageFacts` as metadata. */
export async function loadReportPage(run: Run, page: number, size: number): Promise<ApiReply> {
  const [reply, billCharges] = await Promise.all([ask(run, page, size), chargesFor(run)])
  // The service answers "error" when it finds nothing.
  if (reply && !isNoError(reply) && !getReplyMessage(reply)) return { status: 'success', data: [] }
  if (!containsList(reply)) return reply

  const sent = parseListReply<Record<string, unknown>>(reply).rows
  const data = sent.map(readReportRow)
  // A bill that cannot be read would show as one of no charges.
  if (run.report_type === 'Summary' && data.some(({ bill }, n) => !bill && sent[n]!.bill))
    return { status: 'error', message: LANG.SUMMARY_CANNOT_BE_DISPLAYED }
  return { status: 'success', data, metadata: { ...reply.metadata, billCharges } }
}
