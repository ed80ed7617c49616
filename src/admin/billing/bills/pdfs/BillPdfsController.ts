import type { Bill } from '@/admin/books/bill'
import { getPlanName } from '@/admin/books/usablePlans'
import { openPdfDownload, openPdfReader } from '@/admin/services/pdfPages'
import { getYM } from '@/common/format/billingMonths'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { confirmWarning } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { openPopupWindow } from '@/common/ui/windows'
import { ACCEPT_UNLESS_ERROR_OPTIONS } from '../billRecord'
import type { BillListController } from '../list/BillListController'

function getUrlsFromSelectedItems(bills: readonly Bill[]): string[] | false {
  const urls = bills.flatMap(({ url }) => url || [])
  return validateForm([[!urls.length, LANG.PLEASE_SELECT_INPUT]]) && urls
}

function getPdfCreationQuestion(month: string, planId?: number): string {
  if (!planId) return `${LANG.DO_YOU_REALLY_WANT_TO_GENERATE_PDFS_FOR_BILL_PLAN_FOR_BILLING_CYCLE}:${month}.?`
  const plan = `${LANG.DO_YOU_REALLY_WANT_TO_GENERATE_PDFS_FOR_BILL_PLAN} : ${getPlanName(planId)}']`
  return `${plan}${LANG.FOR_BILLING_CYCLE}${month}.?`
}

/** Lets the person open the PDFs of the listed bills, or ask the service to create them. */
export class BillPdfsController extends Controller {
  constructor(private readonly billList: BillListController) {
    super()
  }

  openPopupWindow({ url }: Bill): void {
    openPopupWindow(url)
  }

  openPdfReader(bills: readonly Bill[]): void {
    const urls = getUrlsFromSelectedItems(bills)
    if (urls) openPdfReader(urls)
  }

  downloadPdf(bills: readonly Bill[]): void {
    const urls = getUrlsFromSelectedItems(bills)
    if (urls) openPdfDownload(urls)
  }

  async regeneratePdf({ id, url }: Bill): Promise<void> {
    const question = url ? LANG.DO_YOU_REALLY_WANT_TO_REGENERATE_PDF : LANG.DO_YOU_WANT_TO_GENERATE_PDF
    if (await confirmWarning([question])) await this.requestPdfCreation(`bill ${id}`, 'generatePDF', { bill_ids: [id] })
  }

  /** Asks the service to create the PDFs for the month and the plan of the last search. */
  async getPDFByBillingMonth(): Promise<void> {
    const { searchedMonth: month = '', searchDetails } = this.billList
    const plan = searchDetails?.billTypeId
    if (
      !validateForm([[!month, LANG.SELECT_BILLS_BY_BILLING_MONTH]]) ||
      !(await confirmWarning([getPdfCreationQuestion(month, plan)]))
    )
      return
    const body = { userId: getSignedInUser().id, billing_month: getYM(month, ''), bill_type: plan ?? null }
    await this.requestPdfCreation('month', 'generatePDFByBillingMonth', body)
  }

  private async requestPdfCreation(requestName: string, path: string, body: object): Promise<void> {
    if (await this.sendWrite(requestName, () => DataService.postRequest(path, body), ACCEPT_UNLESS_ERROR_OPTIONS))
      await this.billList.reloadSearch()
  }
}
