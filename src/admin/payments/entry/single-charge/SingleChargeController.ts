import { charges } from '@/admin/books/charge'
import { today } from '@/common/format/dates'
import { parseJsonList } from '@/common/format/parseJson'
import { formatMoney, sumAmounts, type Amount } from '@/common/format/money'
import { DataService } from '@/common/http/DataService'
import { isSuccess, type ApiReply } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import type { Display } from '@/common/screen/Display'
import { getRefusalReasons } from '@/common/society/refusalReasons'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { Table } from '@/common/ui/lists/Table'

export interface ChargeForm {
  charge_id?: number
  bill_type?: number
  /** The first characters of the unit numbers, such as "A-10". */
  unit_like?: string
  date?: string
}

export interface UnitCharge {
  flat_no: string
  tamt: Amount
  ttax: Amount
}

const createDebitNote = ({ flat_no, tamt, ttax }: UnitCharge, form: ChargeForm, oncePerMonth: boolean) => ({
  flat_no,
  transaction_date_time: form.date || today(),
  mode: 'DEBIT',
  type: 'DEBIT',
  amount: tamt,
  tax: ttax,
  bill_type: form.bill_type,
  tag: 'CHARGE_DEBIT',
  remarks: `Debiting for ${charges.getName(form.charge_id)}`,
  validate_by_month: Number(oncePerMonth),
})

/** Calculates one charge for many units, and debits the selected ones. */
export class SingleChargeController extends Controller {
  calSingleObj: ChargeForm = {}
  /** Whether the service refuses to debit a unit with the same charge twice in a month. */
  dup_flag = true
  /** The rows, and the form for which they were calculated. The debit uses this form, not later changes. */
  calculation?: { form: ChargeForm; rows: UnitCharge[] }
  selectedRows: UnitCharge[] = []
  display: Display = {}
  readonly table = new Table(() => this.calculation?.rows ?? [])

  override start(): void {
    void this.getResultIfLatest('charges', charges.load())
  }

  async calculateSinglBill(): Promise<void> {
    const form = { ...this.calSingleObj, date: this.calSingleObj.date || undefined }
    if (!validateForm([[!form.charge_id, LANG.SELECT_CHARGE, 'charge_id']])) return
    this.display = {}
    this.calculation = undefined
    const request = DataService.postRequest<ApiReply<Record<string, UnitCharge>>>('calcsinglecharge', form)
    const reply = await this.getAcceptedReply('calculation', request, {
      isAccepted: isSuccess,
      place: this.showMessages,
    })
    if (!reply) return
    this.calculation = { form, rows: Object.values(reply.data ?? {}) }
    this.selectedRows = [...this.calculation.rows]
    this.display = { multiError: getRefusalReasons({ metadata: reply.metadata }) }
  }

  async postSingleBill(): Promise<void> {
    if (!this.calculation) return
    const { form, rows } = this.calculation
    const selectedCharges = rows.filter((row) => this.selectedRows.includes(row))
    const total = formatMoney(sumAmounts(selectedCharges.flatMap(({ tamt, ttax }) => [tamt, ttax])))
    const lines = [
      charges.getName(form.charge_id),
      insertValues(LANG.DEBIT_UNITS_QUESTION, { count: selectedCharges.length, total }),
    ]
    if (!(await openPrompt({ heading: LANG.DEBIT_UNITS, lines, okLabel: LANG.DEBIT_UNITS }))) return
    const payments = selectedCharges.map((row) => createDebitNote(row, form, this.dup_flag))
    const sendDebitNotes = () =>
      DataService.postPMTRequest(DataService.societyPath('importpayments'), { payments, try_all: 1 })
    this.display = {}
    // After a lost response, the app warns the person before a request with the same name is sent again. Changes in
    // this form don't remove the warning. So the name contains the form's values, and other debits cause no warning.
    if (
      await this.sendWrite(`debit ${JSON.stringify(form)}`, sendDebitNotes, {
        failureText: getDebitRefusalReasons,
        place: this.showMessages,
      })
    )
      this.calculation = undefined
    // Some units may have been debited in spite of the failure. Nothing stays selected, so that a second click doesn't
    // debit them again.
    else this.selectedRows = []
  }

  private showMessages(display: Display): void {
    this.display = display
  }
}

function getDebitRefusalReasons({ message, metadata }: ApiReply): string[] {
  const reasons = parseJsonList<{ message?: string }>(metadata).map((refusedDebit) => refusedDebit.message)
  return getRefusalReasons({ message, data: reasons })
}
