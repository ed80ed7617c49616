/*
 * Changes existing bills: remakes them or undoes that, sets new dates, turns a provisional bill
 * into an actual one, and refreshes customer data. The three dialogs collect a month and a unit
 * and pass them to a method that validates them, builds a path and sends it through
 * `sendBillChange`, which also reloads the search. The other two changes start from given bills,
 * ask for confirmation and send their own request. The methods behind the dialogs return false if
 * the input is invalid or the change isn't accepted.
 */
import type { Bill } from '@/admin/books/bill'
import { fullmonthyear, getYM } from '@/common/format/billingMonths'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isSuccess, getReplyMessage, type ApiReply } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { openPrompt, confirmWarning, type Fields } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { getUnitLevelChoices } from '@/common/ui/inputs/unitChoice'
import { BILL_WRITE_OPTIONS, ACCEPT_UNLESS_ERROR_OPTIONS } from '../billRecord'
import type { BillListController } from '../list/BillListController'

const RELOAD_DELAY_MS = 2000

/** `month` is "YYYY-MM". */
interface BillSelection {
  month: string
  /**
   * Without a unit, a change of dates applies to the whole month. Remaking and its undoing refuse
   * a missing unit.
   */
  unit?: string | number
}

export class BillChangesController extends Controller {
  constructor(private readonly billList: BillListController) {
    super()
  }

  async openRemakeDialog(): Promise<void> {
    const fields = {
      ...this.createMonthAndUnitFields(),
      arrear: { type: 'amount', label: LANG.ARREAR },
      adjustment: { type: 'amount', label: LANG.BILL_ADJUSTMENT },
    } as const
    await openPrompt({ heading: LANG.REMAKE_BILL, fields, okLabel: LANG.UPDATE, onSave: this.updateBills })
  }

  async openUndoRemakeDialog(): Promise<void> {
    await openPrompt({
      heading: LANG.UNDO_REMAKE_BILL,
      fields: this.createMonthAndUnitFields(),
      onSave: this.revertupdateBills,
    })
  }

  /**
   * The placeholder differs from the other two dialogs, because here an empty unit is a valid
   * choice and means all units.
   */
  async openBillDatesDialog(): Promise<void> {
    const fields = {
      ...this.createMonthAndUnitFields(LANG.ALL),
      billDate: { type: 'date', label: LANG.BILL_DATE },
      dueDate: { type: 'date', label: LANG.DUE_DATE },
    } as const
    await openPrompt({
      heading: LANG.CHANGE_BILL_DATES,
      fields,
      okLabel: LANG.UPDATE,
      onSave: this.updateBillAndBillDueDate,
    })
  }

  async updateBills({
    month,
    unit = '',
    arrear,
    adjustment,
  }: BillSelection & { arrear?: number; adjustment?: number }) {
    if (!validateForm([[!unit, LANG.PLEASE_ENTER_UNIT_NO_TO_GENERATE_MAINTENANCE_BILL, 'unit']])) return false
    // In the path, the arrear comes before the adjustment. So if only an adjustment is entered, an arrear of 0 is sent.
    const amounts = adjustment ? encodedPath`/${arrear ?? 0}/${adjustment}` : arrear ? encodedPath`/${arrear}` : ''
    // With an arrear of 500 and an adjustment of 20, the path ends in `/500/20`. An arrear alone
    // gives `/500`, an adjustment alone `/0/20`, and without amounts the path ends with the unit.
    // An arrear of 0 without an adjustment counts as not entered.
    return this.sendBillChange(encodedPath`updateBills/${getYM(month, '')}/${unit}` + amounts)
  }

  async revertupdateBills({ month, unit = '' }: BillSelection) {
    if (!validateForm([[!unit, LANG.PLEASE_ENTER_UNIT_NO_TO_REMOVE_MAINTENANCE_BILL, 'unit']])) return false
    return this.sendBillChange(encodedPath`revertupdateBills/${getYM(month, '')}/${unit}`)
  }

  async updateBillAndBillDueDate({
    month,
    unit,
    billDate,
    dueDate,
  }: BillSelection & { billDate: string; dueDate: string }) {
    // Chooses the field that gets the error. If both dates are missing, it is the bill date.
    const missingField = billDate ? 'dueDate' : 'billDate'
    // The dates are compared as strings, which is only correct while they are written with the
    // year first, then month and day. '2024-05-10' with the due date '2024-05-05' is refused;
    // equal dates pass.
    const isValid = validateForm([
      [!billDate || !dueDate, LANG.PLEASE_ENTER_BILL_DATE_AND_DUE_DATE, missingField],
      [billDate > dueDate, LANG.BILL_DUE_DATE_SHOULD_BE__GREATER_THAN_OR_EQUAL_TO_BILL_DATE, 'dueDate'],
    ])
    if (!isValid) return false
    const cycle = getYM(month, '')
    // Only a change for the whole month asks for confirmation. The check must precede the request,
    // whose path simply lacks the last part if there is no unit.
    if (!unit && !(await confirmWarning([insertValues(LANG.CHANGE_DATES_OF_MONTH, { month: fullmonthyear(cycle) })])))
      return false
    return this.sendBillChange(
      encodedPath`updateBillAndBillDueDate/${cycle}/${billDate}/${dueDate}` + (unit ? encodedPath`/${unit}` : ''),
    )
  }

  async provisionalToActualBill(bill_id: number): Promise<void> {
    const heading = `${LANG.TITLE_WAR} | ${LANG.PROVISIONAL_TO_ACTUAL}`
    if (!(await confirmWarning([LANG.PROVISIONAL_TO_ACTUAL_CONFIRM_MESSAGE], heading))) return
    const request = () => DataService.postRequest('provisionaltoactualbill', { bill_id })
    if (await this.sendWrite(`actual ${bill_id}`, request, ACCEPT_UNLESS_ERROR_OPTIONS))
      this.billList.scheduleReload(RELOAD_DELAY_MS)
  }

  /** Copies the units' current customer data into the bills. A request can contain only bills of one plan. */
  async confirmUpdateBillUserData(bills: readonly Bill[]): Promise<void> {
    // The set removes repeated plans, and its first two values are enough for the check. Plans 7,
    // 7, 7 give `bill_type` 7 and no `otherPlan`; plans 7, 9 give `otherPlan` 9 and stop the
    // request. With no bills, or with bills that have no plan, `bill_type` is undefined, 0 or NaN,
    // and the second check fails.
    const [bill_type, otherPlan] = new Set(bills.map((bill) => Number(bill.bill_type)))
    const isComplete = validateForm([
      [otherPlan !== undefined, LANG.SEARCH_ONE_PLAN_FIRST],
      [!bill_type, LANG.PLEASE_SELECT_INPUT],
    ])
    const count = insertValues(LANG.COUNT_SELECTED, { count: bills.length })
    if (!isComplete || !(await confirmWarning([LANG.OVERRIDE_CUSTOMER_DATA, count]))) return
    const body = { bill_ids: bills.map(({ id }) => String(id)), bill_type }
    await this.sendWrite(`customers ${body.bill_ids}`, () => DataService.putRequest('updatebilluserdata', body), {
      failureTone: 'warning',
    })
  }

  private createMonthAndUnitFields(placeholder = LANG.SELECT) {
    const { searchedMonth, latestMonth } = this.billList
    return {
      month: { type: 'month', label: LANG.BILL_MONTH, initialValue: searchedMonth ?? latestMonth, required: true },
      unit: { type: 'search', label: LANG.UNIT_NO, choices: getUnitLevelChoices('unit'), placeholder },
    } as const satisfies Fields
  }

  /** If the service accepts the change, it replies with plain text instead of an object. */
  private async sendBillChange(path: string): Promise<boolean> {
    const request = () => DataService.getRequest<string | ApiReply>(path, undefined, { replyFormat: 'text' })
    const reply = await this.sendWrite(path, request, {
      isAccepted: (reply) => typeof reply === 'string' || isSuccess(reply),
      successText: (reply) => (typeof reply === 'string' ? reply : getReplyMessage(reply)),
      fallbackText: BILL_WRITE_OPTIONS.fallbackText,
    })
    // The comparison is with `undefined` and not by truthiness, because an accepted reply may be
    // an empty text, which is falsy.
    if (reply !== undefined) void this.billList.reloadSearch()
    return reply !== undefined
  }
}
