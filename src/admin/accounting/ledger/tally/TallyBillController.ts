/*
 * Requests an export file for bills, payments or debit and credit notes, and keeps the addresses
 * of the file and its log for the screen. The chosen `path` selects the export kind, is part of
 * the request's address, and decides whether a month or a date range is sent. A successful export
 * fills `lastExport` and then empties the dates, while a failed one leaves the form as it was.
 */
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { fullmonthyear, getYM } from '@/common/format/billingMonths'
import { today } from '@/common/format/dates'
import { encodedPath, toWebAddress } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { hasNoError, getReplyMessage, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { onNewDay } from '@/common/screen/onNewDay'
import { settings } from '@/common/settings'
import { formatPeriod } from '../period'

/**
 * `as const` keeps the exact paths, from which the type of the controller's `path` is built.
 */
export const EXPORT_KINDS = [
  { path: 'billxml', label: LANG.BILLS, note: LANG.TALLY_TOOLTIP_2, action: LANG.GET_BILL_TALLY_XML },
  { path: 'payxml', label: LANG.PAYMENTS, note: LANG.TALLY_TOOLTIP_1, action: LANG.GET_PAYMENT_TALLY_XML },
  {
    path: 'drcrxml',
    label: LANG.DEBIT_CREDIT_NOTE,
    note: LANG.TALLY_TOOLTIP_3,
    action: LANG.GET_DEBIT_CREDIT_TALLY_XML,
  },
] as const

/** `url` contains the address of the exported file, and then the address of its log. */
type ExportReply = ApiReply<{ url?: string[] }>

/** Asks the export service to create a file that the accounting package can import. */
export class TallyBillController extends AdminScreen {
  path?: (typeof EXPORT_KINDS)[number]['path']
  generateObj = { bill_month: '', from_date: '', to_date: '' }
  plan_id?: number
  /** Today, because later days can't be exported. */
  latestDate = today()
  /** The description contains the exported period, because the form's dates are cleared after an export. */
  lastExport?: { description: string; xmlURL?: string; logURL?: string }

  get exportKind() {
    return EXPORT_KINDS.find(({ path }) => path === this.path)
  }

  get isByMonth(): boolean {
    return this.path === 'billxml'
  }

  override start(): void {
    // The screen may stay open past midnight, so the latest date has to move on with the day.
    this.onEnd(onNewDay(() => (this.latestDate = today())))
  }

  async generateXML(): Promise<void> {
    // The kind, the month and the dates are read before the request, so a change in the form
    // during the export can't give the result a wrong description.
    const { exportKind, isByMonth, plan_id } = this
    if (!exportKind) return
    const { bill_month, from_date, to_date } = this.generateObj
    // The month is sent without its hyphen: "2024-04" becomes "202404".
    const body = { ...(isByMonth ? { bill_month: getYM(bill_month, '') } : { from_date, to_date }), plan_id }
    const address = settings.TALLY_URL + encodedPath`${exportKind.path}/${this.loggedinUser.societyId}`
    const reply = await this.sendWrite('export', () => DataService.postMethod<ExportReply>(address, body), {
      // A reply without an error still fails if its first address is unusable. This check is also
      // what makes the `!` on `url` below valid. The log is optional.
      isAccepted: (reply) => hasNoError(reply) && Boolean(toWebAddress(reply.data?.url?.[0])),
      successText: LANG.XML_GENERATED,
      // The reply's own message is shown only if it reports an error. If just the address is
      // missing, the general text is used.
      failureText: (reply) => (!hasNoError(reply) && getReplyMessage(reply)) || LANG.XML_NOT_GENERATED_PLEASE_TRY_AGAIN,
      fallbackText: LANG.XML_NOT_GENERATED_PLEASE_TRY_AGAIN,
    })
    if (!reply) return
    const url = reply.data!.url!
    const [xmlURL, logURL] = [toWebAddress(url[0]), toWebAddress(url[1])]
    const exportedPeriod = isByMonth
      ? fullmonthyear(getYM(bill_month, ''))
      : formatPeriod({ from: from_date, to: to_date })
    this.lastExport = { description: `${exportKind.label} · ${exportedPeriod}`, xmlURL, logURL }
    // The month is kept, and both dates are emptied whatever the kind was.
    this.generateObj = { ...this.generateObj, from_date: '', to_date: '' }
  }
}
