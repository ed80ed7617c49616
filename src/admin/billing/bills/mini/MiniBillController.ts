import type { Customer } from '@/admin/books/bill'
import { loadBillFormat } from '@/admin/documents/formatFiles'
import { formatDate } from '@/common/format/dates'
import { DataService } from '@/common/http/DataService'
import { isSuccess, getReplyMessage, parseListReply, type ApiReply } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import type { AdminBillController } from '../AdminBillController'
import { BILL_WRITE_OPTIONS } from '../billRecord'
import { openDeletionDialog, RELOAD_DELAY_MS } from '../changes/BillDeletionController'
import { showPreview } from '../display/showPreview'
import { toAddressAndTaxDetails, loadOwnerData } from '../manual/customerDetails'
import { calcAmountTax, type MiniBill } from './miniBill'

export interface SavedMiniBill {
  id: number
  flat_no: string
  generated_date?: string
}

export class MiniBillController extends Controller {
  readonly mb: MiniBill = { data: [{ name: '' }], o_data: {} }
  is_igst = false
  /** The mini bills that were created since this view was opened, the newest first. */
  createdBills: SavedMiniBill[] = []

  constructor(private readonly screen: AdminBillController) {
    super()
  }

  addMBRow(): void {
    this.mb.data.push({ name: '' })
  }

  crossbtn(index: number): void {
    this.mb.data.splice(index, 1)
  }

  async autoFillUserDetailsMiniBill(user_id?: number): Promise<void> {
    this.cancelReadsAndTimers('customer')
    if (this.mb.user_id) this.is_igst = false
    Object.assign(this.mb, { user_id, o_data: {} })
    const reply = user_id && (await this.getAcceptedReply('customer', loadOwnerData(user_id)))
    if (reply)
      this.mb.o_data = { ...toAddressAndTaxDetails(parseListReply<Customer>(reply).rows[0]), ...this.mb.o_data }
  }

  async previewMiniBill(): Promise<void> {
    if (!this.validateUnit()) return
    const request = DataService.postRequest('generateminibill', { ...calcAmountTax(this.mb, this.is_igst), preview: 1 })
    const hasMarkup = (reply: ApiReply) => isSuccess(reply) && typeof reply.data === 'string'
    const reply = await this.getAcceptedReply('preview', request, { isAccepted: hasMarkup, place: 'panel' })
    const formatMarkup = reply && (await this.getResultIfLatest('preview', loadBillFormat('mini-bill')))
    if (!formatMarkup) return
    const markup = formatMarkup.replace(/{{\s*previewMiniBill\s*}}/, () => String(reply.data))
    if (await showPreview({ markup, okLabel: LANG.GENERATE })) await this.generateMiniBillConfirmation()
  }

  async generateMiniBillConfirmation(): Promise<void> {
    if (
      this.isPending('save') ||
      !this.validateUnit() ||
      !(await openPrompt({ heading: LANG.DO_YOU_WANT_TO_GENARATE_BILL }))
    )
      return
    const body = calcAmountTax(this.mb, this.is_igst)
    const request = () => DataService.postRequest<ApiReply<SavedMiniBill>>('generateminibill', body)
    const reply = await this.sendWrite('save', request, { fallbackText: BILL_WRITE_OPTIONS.fallbackText })
    if (reply?.data?.id) this.createdBills.unshift(reply.data)
    if (reply) await this.screen.reloadAfterBillsAdded()
  }

  delConfMB(bill: SavedMiniBill): Promise<void> {
    const heading = insertValues(LANG.DELETE_BILL_OF_UNIT, {
      month: formatDate(bill.generated_date),
      unit: bill.flat_no,
    })
    return openDeletionDialog(heading, (remarks) => this.deleteMBById(bill, remarks))
  }

  private validateUnit(): boolean {
    return validateForm([[!this.mb.user_id, LANG['UNIT_NO._IS_REQUIRED'], 'user_id']])
  }

  private async deleteMBById({ id, flat_no }: SavedMiniBill, remarks: string): Promise<boolean> {
    const formatOutcome = (reply: ApiReply) => `${getReplyMessage(reply) ?? ''} ${LANG.FOR_UNIT_NO} ${flat_no}`
    const request = () => DataService.getRequest('deleteminibill', { id, remarks })
    if (
      !(await this.sendWrite(`delete ${id}`, request, {
        ...BILL_WRITE_OPTIONS,
        successText: formatOutcome,
        failureText: formatOutcome,
      }))
    )
      return false
    this.createdBills = this.createdBills.filter((bill) => bill.id !== id)
    this.screen.billList.removeBills([{ id }])
    this.screen.billList.scheduleReload(RELOAD_DELAY_MS)
    return true
  }
}
