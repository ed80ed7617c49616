import { loadLastBill, type LastBill } from '@/admin/books/lastBill'
import { today } from '@/common/format/dates'
import { parseAmount, sumAmounts } from '@/common/format/money'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { containsList, hasNoError, replaceErrorByEmptyList, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { LoadedRecord } from '@/common/screen/LoadedRecord'

export interface AdjustmentForm {
  flatNo?: string
  amount?: number
  transactionDate: string
  remarks: string
}

/** The owner and the last bill of a unit. Both fields are missing if the unit has no users. */
interface OwnerAndLastBill {
  ownerDetail?: { name: string }
  /** The adjustment is booked to this bill's user. */
  lastBill?: LastBill
}

async function loadOwnerAndLastBill(unit: string): Promise<OwnerAndLastBill> {
  const users = await replaceErrorByEmptyList(DataService.getRequest(encodedPath`userDetails/${unit}`))
  const [ownerDetail] = parseListReply<{ name: string }>(users).rows
  return { ownerDetail, lastBill: ownerDetail && (await loadLastBill(unit)) }
}

export class NewAdjustment extends Controller {
  adjustmentObj: AdjustmentForm = { transactionDate: today(), remarks: '' }
  /** The person can split the amount into these items, but the request contains only the whole amount. */
  billingItems: { name: string; amount: number }[] = []
  readonly account: LoadedRecord<OwnerAndLastBill, OwnerAndLastBill> = this.addController(
    new LoadedRecord(
      () => loadOwnerAndLastBill(this.adjustmentObj.flatNo!),
      (account) => account,
    ),
  )

  async loadDropDown(): Promise<void> {
    const reply = await this.getAcceptedReply('items', DataService.getRequest('billingItemList'), {
      isAccepted: containsList,
    })
    this.billingItems = parseListReply<{ name: string }>(reply).rows.map(({ name }) => ({ name, amount: 0 }))
  }

  /**
   * After a change of the first item, the second item gets the rest of the total. After any other change, the first
   * item gets the whole total. The items needn't add up to the total, because they are not saved.
   */
  fillAmount(index: number): void {
    const [first, second] = this.billingItems
    const totalAmount = parseAmount(this.adjustmentObj.amount)
    if (!first || totalAmount <= 0) return
    if (index) first.amount = totalAmount
    else if (second) second.amount = sumAmounts([totalAmount, -parseAmount(first.amount)])
  }

  /** Despite its name, this loads the owner and the last bill of the chosen unit. */
  async clearLastBill(): Promise<void> {
    if (this.adjustmentObj.flatNo) await this.account.load()
  }

  async addAdjustment(): Promise<boolean> {
    const sendAdjustment = () => {
      const userId = this.account.value?.lastBill?.user_id
      return DataService.postRequest('addAdjustment', { ...this.adjustmentObj, userId })
    }
    const sendOptions = { isAccepted: hasNoError, successText: LANG.MSG_ADD_SUC, beforeRequest: this.account.getOrLoad }
    return Boolean(await this.sendWrite('save', sendAdjustment, sendOptions))
  }
}
