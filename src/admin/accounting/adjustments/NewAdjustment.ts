import { lastBillByFlat, type LastBill } from '@/admin/books/lastBill'
import { today } from '@/common/format/dates'
import { amount, sum } from '@/common/format/money'
import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isList, isNoError, rowsOf } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'

export interface AdjustmentForm {
  flatNo?: string
  amount?: number
  transactionDate: string
  remarks: string
}

/** The form of a new adjustment, which shows whose account it will go to. */
export class NewAdjustment extends Controller {
  adjustmentObj: AdjustmentForm = { transactionDate: today(), remarks: '' }
  /** An aid for splitting the amount. The service is sent the whole only. */
  billingItems: { name: string; amount: number }[] = []
  ownerDetail?: { name: string }
  lastBill?: LastBill

  async loadDropDown(): Promise<void> {
    const reply = await this.read('items', DataService.getRequest('billingItemList'), { accepted: isList })
    this.billingItems = rowsOf<{ name: string }>(reply).rows.map(({ name }) => ({ name, amount: 0 }))
  }

  /**
   * Changing the first item gives the second the remainder. Changing any other resets the first to the whole amount.
   */
  fillAmount(index: number): void {
    const [first, second] = this.billingItems
    const whole = amount(this.adjustmentObj.amount)
    if (!first || whole <= 0) return
    if (index) first.amount = whole
    else if (second) second.amount = sum([whole, -amount(first.amount)])
  }

  async clearLastBill(): Promise<void> {
    this.forget('unit')
    this.ownerDetail = this.lastBill = undefined
    const { flatNo } = this.adjustmentObj
    if (!flatNo) return
    const users = await this.read('unit', DataService.getRequest(at`userDetails/${flatNo}`))
    const [owner] = rowsOf<{ name: string }>(users).rows
    if (!owner) return
    this.ownerDetail = owner
    const bill = await this.read('unit', lastBillByFlat(flatNo))
    if (bill?.user_id) this.lastBill = bill
  }

  async addAdjustment(): Promise<boolean> {
    const body = { ...this.adjustmentObj, userId: this.lastBill?.user_id }
    const report = { accepted: isNoError, success: LANG.MSG_ADD_SUC }
    return Boolean(await this.send('save', () => DataService.postRequest('addAdjustment', body), report))
  }
}
