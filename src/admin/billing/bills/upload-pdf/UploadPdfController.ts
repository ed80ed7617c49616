import { loadLastBill } from '@/admin/books/lastBill'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { hasExtension } from '@/common/files/fileNames'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { hasNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { globalCons } from '@/common/society/globalCons'
import { getRefusalReasons } from '@/common/society/refusalReasons'
import { validateForm } from '@/common/ui/inputs/checks'
import { getUserOfChosenUnit, type UnitChoice } from '@/common/ui/inputs/unitChoice'

/** Uploads a month's bill as a PDF, for units whose bills were created elsewhere. */
export class UploadPdfController extends AdminScreen {
  units: UnitChoice = {}
  plan?: number
  uploadObj: { billing_month: string; file?: File } = { billing_month: '' }
  /** Whether the unit has a generated bill. If so, a notice is shown, but the service may still accept a PDF bill. */
  hasGeneratedBill = false

  async getFirstBill(): Promise<void> {
    this.cancelReadsAndTimers('bill')
    this.hasGeneratedBill = false
    if (!this.units.unit) return
    const bill = await this.getAcceptedReply('bill', loadLastBill(this.units.unit, this.plan))
    if (bill?.id) this.hasGeneratedBill = true
  }

  async uploadPdf(): Promise<void> {
    const { billing_month, file } = this.uploadObj
    const chosenUnit = getUserOfChosenUnit(this.units)
    const isComplete = validateForm([
      [!chosenUnit, LANG.PLEASE_SELECT_UNIT_NO, 'unit'],
      [!billing_month, LANG.PLEASE_SELECT_BILLING_CYCLE, 'billing_month'],
      [!file, LANG.PLEASE_SELECT_THE_BILLING_PDF, 'file'],
      [globalCons.multipleBillType && !this.plan, LANG.BILL_PLAN_OF_PDF_NEEDED, 'plan'],
      [file && !hasExtension(file.name, ['pdf']), LANG.SORRY_ONLY_PDF_FILE_IS_ACCEPTABLE, 'file'],
    ])
    if (!isComplete) return
    const path = encodedPath`uploadBillPDF/${billing_month.replace('-', '')}/${chosenUnit!.id}`
    const request = () => DataService.postComplaintRequest(path, { ...(this.plan && { bill_type: this.plan }), file })
    if (await this.sendWrite('upload', request, { isAccepted: hasNoError, failureText: getRefusalReasons }))
      this.plan = undefined
  }
}
