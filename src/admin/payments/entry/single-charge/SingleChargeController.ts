import { charges } from '@/admin/books/charge'
import { today } from '@/common/format/dates'
import { decodedList } from '@/common/format/decoded'
import { money, sum, type Amount } from '@/common/format/money'
import { DataService } from '@/common/http/DataService'
import { isSuccess, type ApiReply } from '@/common/http/reply'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import type { Display } from '@/common/screen/Display'
import { reasonsOf } from '@/common/society/reasonsOf'
import { ask } from '@/common/ui/dialogs/ask'
import { passes } from '@/common/ui/inputs/checks'
import { Table } from '@/common/ui/lists/Table'

export interface ChargeForm {
  charge_id?: number
  bill_type?: number
  /** How the units' numbers begin. */
  unit_like?: string
  date?: string
}

export interface UnitCharge {
  flat_no: string
  tamt: Amount
  ttax: Amount
}

const debitOf = ({ flat_no, tamt, ttax }: UnitCharge, form: ChargeForm, oncePerMonth: boolean) => ({
  flat_no,
  transaction_date_time: form.date || today(),
  mode: 'DEBIT',
  type: 'DEBIT',
  amount: tamt,
  tax: ttax,
  bill_type: form.bill_type,
  tag: 'CHARGE_DEBIT',
  remarks: `Debiting for ${charges.nameOf(form.charge_id)}`,
  validate_by_month: Number(oncePerMonth),
})

/** Works one charge out for many units, and debits those that stay ticked. */
export class SingleChargeController extends Controller {
  calSingleObj: ChargeForm = {}
  /** A unit that was debited with the charge in the same month is refused. */
  dup_flag = true
  /** The rows, with the form that they answer: that one is debited, whatever has been typed since. */
  calculated?: { form: ChargeForm; rows: UnitCharge[] }
  ticked: UnitCharge[] = []
  display: Display = {}
  readonly table = new Table(() => this.calculated?.rows ?? [])

  override start(): void {
    void this.newest('charges', charges.load())
  }

  async calculateSinglBill(): Promise<void> {
    const form = { ...this.calSingleObj, date: this.calSingleObj.date || undefined }
    if (!passes([[!form.charge_id, LANG.SELECT_CHARGE, 'charge_id']])) return
    this.display = {}
    this.calculated = undefined
    const request = DataService.postRequest<ApiReply<Record<string, UnitCharge>>>('calcsinglecharge', form)
    const reply = await this.read('calculation', request, { accepted: isSuccess, place: this.show })
    if (!reply) return
    this.calculated = { form, rows: Object.values(reply.data ?? {}) }
    this.ticked = [...this.calculated.rows]
    this.display = { multiError: reasonsOf({ metadata: reply.metadata }) }
  }

  async postSingleBill(): Promise<void> {
    if (!this.calculated) return
    const { form, rows } = this.calculated
    const units = rows.filter((row) => this.ticked.includes(row))
    const total = money(sum(units.flatMap(({ tamt, ttax }) => [tamt, ttax])))
    const lines = [charges.nameOf(form.charge_id), fill(LANG.DEBIT_UNITS_QUESTION, { count: units.length, total })]
    if (!(await ask({ heading: LANG.DEBIT_UNITS, lines, ok: LANG.DEBIT_UNITS }))) return
    const payments = units.map((row) => debitOf(row, form, this.dup_flag))
    const post = () => DataService.postPMTRequest(DataService.own('importpayments'), { payments, try_all: 1 })
    this.display = {}
    // The form counts as a filter, so a change to it is only told by the name.
    if (await this.send(`debit ${JSON.stringify(form)}`, post, { failure: refusalsIn, place: this.show }))
      this.calculated = undefined
    // The service may have debited some of them all the same, and a second click must not debit those twice.
    else this.ticked = []
  }

  private show(display: Display): void {
    this.display = display
  }
}

function refusalsIn({ message, metadata }: ApiReply): string[] {
  const data = decodedList<{ message?: string }>(metadata).map((refused) => refused.message)
  return reasonsOf({ message, data })
}
