import type { Bill } from '@/admin/books/bill'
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
  lastBill?: Bill

  async loadDropDown(): Promise<void> {
    const reply = await this.read('items', DataService.getRequest('billingItemList'), { accepted: isList })
    this.billingItems = rowsOf<{ name: string }>(reply).rows.map(({ name }) => ({ name, amount: 0 }))
  }

  /** What the first item leaves goes to the second. A change of any other gives the first the whole again. */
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
    const owner = flatNo && (await this.firstOf<{ name: string }>(at`userDetails/${flatNo}`))
    if (!owner) return
    this.ownerDetail = owner
    const bill = await this.firstOf<Bill>(at`lastBillByFlat/${flatNo}`)
    if (bill) this.lastBill = bill
  }

  async addAdjustment(): Promise<boolean> {
    const body = { ...this.adjustmentObj, userId: this.lastBill?.user_id }
    const report = { accepted: isNoError, success: LANG.MSG_ADD_SUC }
    return Boolean(await this.send('save', () => DataService.postRequest('addAdjustment', body), report))
  }

  /** The reply is a list, or the one record itself. */
  private async firstOf<Row>(path: string): Promise<Row | undefined> {
    const reply = await this.read('unit', DataService.getRequest<Row>(path))
    return isList(reply) ? rowsOf<Row>(reply).rows[0] : reply
  }
}
