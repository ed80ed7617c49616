import { readBill } from '@/admin/books/bill'
import { charges } from '@/admin/books/charge'
import { Screen } from '@/admin/shell/Screen'
import { fullmonthyear } from '@/common/format/billingMonths'
import { formatDate } from '@/common/format/dates'
import { money } from '@/common/format/money'
import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { isList, isNoError, rowsOf } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { toast } from '@/common/toast'
import { ask, confirmed } from '@/common/ui/dialogs/ask'
import { showDetail } from '@/common/ui/dialogs/details'
import { passes } from '@/common/ui/inputs/checks'
import { choicesAt, LEVEL_NAMES, unitLike, type UnitChoice } from '@/common/ui/inputs/unitChoice'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { Pages } from '@/common/ui/lists/Pages'
import { checkDate, datesBody, type Suspension } from './suspension'

type Unit = Pick<Suspension, 'flat_no'>

export class SuspendController extends Screen {
  tab: 'suspended' | 'notSuspended' = 'suspended'
  units: UnitChoice = {}
  readonly suspended = this.has(
    new Pages<Suspension, string>(
      (flat_no, page_no, per_page) =>
        DataService.getRequest(DataService.afterSocietyId('suspendedFlats'), { flat_no, page_no, per_page }),
      { size: 20 },
    ),
  )
  readonly notSuspended = this.has(
    new LoadedList<Unit & { name?: string }>(() =>
      DataService.getRequest(DataService.afterSocietyId('notSuspendedFlats')),
    ),
  )

  override start(): void {
    void this.newest('charges', charges.load())
    void this.getSuspendResident()
  }

  /** Without a choice, all are listed. */
  async getSuspendResident(units: UnitChoice = {}): Promise<void> {
    this.tab = 'suspended'
    this.units = units
    await this.suspended.search(unitLike(units))
  }

  async getNonSuspendResident(): Promise<void> {
    this.tab = 'notSuspended'
    await this.notSuspended.load()
  }

  /** A whole tower or cluster can be suspended too. */
  async suspendUnit(unit?: Unit): Promise<void> {
    await ask({
      heading: LANG.SUSPEND_UNIT,
      fields: {
        flat_no: { ...unitField(unit), choices: allUnits() },
        from_date: { type: 'date', label: LANG.FROM_DATE, needed: LANG.PLEASE_SELECT_DATE },
        remarks: { type: 'lines', label: LANG.REMARKS },
      },
      ok: LANG.SUSPEND,
      save: (body) => this.change('suspend', body, LANG.UNIT_SUSPENDED_SUCCESSFULLY),
    })
  }

  async openSuspendSustainConfirm({ flat_no }: Unit): Promise<void> {
    if (!(await wantsTo(`${LANG.SUSTAIN} ${LANG.FLAT_NO} ${flat_no}`))) return
    await this.change('removeSuspendedFlat', { flat_no }, LANG.UNIT_SUSTAINED_SUCCESSFULLY)
  }

  async suspendUnitCharge(unit?: Unit): Promise<void> {
    if (!(await this.newest('charges', charges.load()))) return
    await ask({
      heading: LANG.SUSPEND_A_CHARGE,
      fields: {
        flat_no: { ...unitField(unit), choices: choicesAt('unit') },
        charge_id: { type: 'search', label: LANG.CHARGE, needed: LANG.SELECT_CHARGE, choices: charges.choices },
        from: { type: 'date', label: LANG.FROM_DATE },
        to: { type: 'date', label: LANG.TO_DATE },
      },
      ok: LANG.SUSPEND,
      save: async ({ flat_no, charge_id, ...days }) => {
        const charge = charges.find(charge_id)
        if (!passes(checkDate(days, charge))) return false
        if (!(await wantsTo(`${LANG.SUSPEND} ${LANG.SELECTED_CHARGE_FOR_THE_UNIT}${flat_no}`))) return false
        const body = { flat_no, charge_code: charge?.code, ...datesBody(days) }
        return this.change('addSuspendedCharge', body, LANG.UNIT_SUSPENDED_SUCCESSFULLY, { unit: String(flat_no) })
      },
    })
  }

  async removeSuspension({ flat_no }: Unit, charge_code: string): Promise<void> {
    if (!(await wantsTo(`${LANG.REMOVE_SUSPENSION_OF} ${LANG.SELECTED_CHARGE_FOR_THE_UNIT}${flat_no}`))) return
    const done = LANG.CHARGE_SUSPENSION_REMOVED_SUCCESSFULLY
    await this.change('removeSuspendedCharge', { flat_no, charge_code }, done, { unit: flat_no })
  }

  async loadLastBill({ flat_no }: Unit): Promise<void> {
    const reply = await this.read('bill', DataService.getRequest(at`lastBillByFlat/${flat_no}`), { accepted: isList })
    if (!reply) return
    const [lastBill] = rowsOf<object>(reply).rows.map(readBill)
    if (!lastBill) return toast('info', LANG.LAST_BILL_NOT_AVAILABLE_FOR_GIVEN_FLAT_NO)
    await showDetail(`${LANG.LAST_BILL} | ${flat_no}`, {
      [LANG.BILL_NO]: lastBill.bill_no,
      [LANG.BILLING_CYCLE]: fullmonthyear(lastBill.billing_month),
      [LANG.START_DATE]: formatDate(lastBill.bill_start_date),
      [LANG.END_DATE]: formatDate(lastBill.bill_end_date),
      [LANG.AMOUNT]: money(lastBill.amount),
      [LANG.TAX]: money(lastBill.tax),
    })
  }

  private async change(path: string, body: object, success: string, thenList?: UnitChoice): Promise<boolean> {
    const request = () => DataService.postRequest(DataService.afterSocietyId(path), body)
    const thenRead = () => this.getSuspendResident(thenList)
    return Boolean(
      await this.send(`${path} ${JSON.stringify(body)}`, request, { accepted: isNoError, success, thenRead }),
    )
  }
}

const wantsTo = (what: string) => confirmed([`${LANG.DO_YOU_WANT_TO} ${what} ?`])

const unitField = (unit?: Unit) =>
  ({ type: 'search', label: LANG.UNIT, needed: LANG.PLEASE_ENTER_UNIT_NAME_MOBILE, value: unit?.flat_no }) as const

const allUnits = () => [
  ...(['cluster', 'tower'] as const).flatMap((level) =>
    choicesAt(level).map(({ value }) => ({ value, label: `${value}-${LEVEL_NAMES[level]}` })),
  ),
  ...choicesAt('unit'),
]
