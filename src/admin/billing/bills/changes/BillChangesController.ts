import type { Bill } from '@/admin/books/bill'
import { fullmonthyear, getYM } from '@/common/format/billingMonths'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isSuccess, getReplyMessage, type ApiReply } from '@/common/http/reply'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { askQuestion, confirmWarning, type Fields } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { getLevelChoices } from '@/common/ui/inputs/unitChoice'
import { BY_UNIT, UNLESS_ERROR } from '../billRecord'
import type { BillListController } from '../list/BillListController'

const CATCH_UP_MS = 2000

/** `month` is "YYYY-MM". */
interface Whose {
  month: string
  unit?: string | number
}

/** Changes to bills that are generated already. */
export class BillChangesController extends Controller {
  constructor(private readonly list: BillListController) {
    super()
  }

  async askToRemake(): Promise<void> {
    const fields = {
      ...this.whoseFields(),
      arrear: { type: 'amount', label: LANG.ARREAR },
      adjustment: { type: 'amount', label: LANG.BILL_ADJUSTMENT },
    } as const
    await askQuestion({ heading: LANG.REMAKE_BILL, fields, okLabel: LANG.UPDATE, onSave: this.updateBills })
  }

  async askToRevert(): Promise<void> {
    await askQuestion({ heading: LANG.UNDO_REMAKE_BILL, fields: this.whoseFields(), onSave: this.revertupdateBills })
  }

  async askForDates(): Promise<void> {
    const fields = {
      ...this.whoseFields(LANG.ALL),
      billDate: { type: 'date', label: LANG.BILL_DATE },
      dueDate: { type: 'date', label: LANG.DUE_DATE },
    } as const
    await askQuestion({
      heading: LANG.CHANGE_BILL_DATES,
      fields,
      okLabel: LANG.UPDATE,
      onSave: this.updateBillAndBillDueDate,
    })
  }

  async updateBills({ month, unit = '', arrear, adjustment }: Whose & { arrear?: number; adjustment?: number }) {
    if (!validateForm([[!unit, LANG.PLEASE_ENTER_UNIT_NO_TO_GENERATE_MAINTENANCE_BILL, 'unit']])) return false
    // The service tells arrear and adjustment apart by their place in the path, so a missing arrear is sent as 0.
    const amounts = adjustment ? encodedPath`/${arrear ?? 0}/${adjustment}` : arrear ? encodedPath`/${arrear}` : ''
    return this.change(encodedPath`updateBills/${getYM(month, '')}/${unit}` + amounts)
  }

  async revertupdateBills({ month, unit = '' }: Whose) {
    if (!validateForm([[!unit, LANG.PLEASE_ENTER_UNIT_NO_TO_REMOVE_MAINTENANCE_BILL, 'unit']])) return false
    return this.change(encodedPath`revertupdateBills/${getYM(month, '')}/${unit}`)
  }

  async updateBillAndBillDueDate({ month, unit, billDate, dueDate }: Whose & { billDate: string; dueDate: string }) {
    const missing = billDate ? 'dueDate' : 'billDate'
    const isSound = validateForm([
      [!billDate || !dueDate, LANG.PLEASE_ENTER_BILL_DATE_AND_DUE_DATE, missing],
      [billDate > dueDate, LANG.BILL_DUE_DATE_SHOULD_BE__GREATER_THAN_OR_EQUAL_TO_BILL_DATE, 'dueDate'],
    ])
    if (!isSound) return false
    const cycle = getYM(month, '')
    if (!unit && !(await confirmWarning([fill(LANG.CHANGE_DATES_OF_MONTH, { month: fullmonthyear(cycle) })])))
      return false
    return this.change(
      encodedPath`updateBillAndBillDueDate/${cycle}/${billDate}/${dueDate}` + (unit ? encodedPath`/${unit}` : ''),
    )
  }

  async provisionalToActualBill(bill_id: number): Promise<void> {
    const heading = `${LANG.TITLE_WAR} | ${LANG.PROVISIONAL_TO_ACTUAL}`
    if (!(await confirmWarning([LANG.PROVISIONAL_TO_ACTUAL_CONFIRM_MESSAGE], heading))) return
    const request = () => DataService.postRequest('provisionaltoactualbill', { bill_id })
    if (await this.sendWrite(`actual ${bill_id}`, request, UNLESS_ERROR)) this.list.reloadAfter(CATCH_UP_MS)
  }

  /** Writes what is now known of the units' customers into their bills. The service takes one plan at a time. */
  async confirmUpdateBillUserData(bills: readonly Bill[]): Promise<void> {
    const [bill_type, otherPlan] = new Set(bills.map((bill) => Number(bill.bill_type)))
    const isComplete = validateForm([
      [otherPlan !== undefined, LANG.SEARCH_ONE_PLAN_FIRST],
      [!bill_type, LANG.PLEASE_SELECT_INPUT],
    ])
    const count = fill(LANG.COUNT_SELECTED, { count: bills.length })
    if (!isComplete || !(await confirmWarning([LANG.OVERRIDE_CUSTOMER_DATA, count]))) return
    const body = { bill_ids: bills.map(({ id }) => String(id)), bill_type }
    await this.sendWrite(`customers ${body.bill_ids}`, () => DataService.putRequest('updatebilluserdata', body), {
      failureTone: 'warning',
    })
  }

  private whoseFields(placeholder = LANG.SELECT) {
    const { searchedMonth, latestMonth } = this.list
    return {
      month: { type: 'month', label: LANG.BILL_MONTH, initialValue: searchedMonth ?? latestMonth, required: true },
      unit: { type: 'search', label: LANG.UNIT_NO, choices: getLevelChoices('unit'), placeholder },
    } as const satisfies Fields
  }

  /** These calls answer a plain text when they have done their work. */
  private async change(path: string): Promise<boolean> {
    const request = () => DataService.getRequest<string | ApiReply>(path, undefined, { replyFormat: 'text' })
    const reply = await this.sendWrite(path, request, {
      isAccepted: (reply) => typeof reply === 'string' || isSuccess(reply),
      successText: (reply) => (typeof reply === 'string' ? reply : getReplyMessage(reply)),
      fallbackText: BY_UNIT.fallbackText,
    })
    if (reply !== undefined) void this.list.reloadSearch()
    return reply !== undefined
  }
}
