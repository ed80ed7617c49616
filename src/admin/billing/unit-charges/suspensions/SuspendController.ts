import { parseBill } from '@/admin/books/bill'
import { charges } from '@/admin/books/charge'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { fullmonthyear } from '@/common/format/billingMonths'
import { formatDate } from '@/common/format/dates'
import { formatMoney } from '@/common/format/money'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { containsList, hasNoError, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { toast } from '@/common/toast'
import { openPrompt, confirmWarning } from '@/common/ui/dialogs/ask'
import { showDetail } from '@/common/ui/dialogs/details'
import { validateForm } from '@/common/ui/inputs/checks'
import {
  getUnitLevelChoices,
  UNIT_LEVEL_NAMES,
  getUnitNumberPrefix,
  type UnitChoice,
} from '@/common/ui/inputs/unitChoice'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { Pages } from '@/common/ui/lists/Pages'
import { checkDate, createDatesBody, type Suspension } from './suspension'

type Unit = Pick<Suspension, 'flat_no'>

export class SuspendController extends AdminScreen {
  tab: 'suspended' | 'notSuspended' = 'suspended'
  units: UnitChoice = {}
  readonly suspended = this.addController(
    new Pages<Suspension, string>(
      (flat_no, page_no, per_page) =>
        DataService.getRequest(DataService.societyIdPath('suspendedFlats'), { flat_no, page_no, per_page }),
      { size: 20 },
    ),
  )
  readonly notSuspended = this.addController(
    new LoadedList<Unit & { name?: string }>(() =>
      DataService.getRequest(DataService.societyIdPath('notSuspendedFlats')),
    ),
  )

  override start(): void {
    void this.getResultIfLatest('charges', charges.load())
    void this.getSuspendResident()
  }

  /** If no unit is chosen, it lists all suspended units. */
  async getSuspendResident(units: UnitChoice = {}): Promise<void> {
    this.tab = 'suspended'
    this.units = units
    await this.suspended.search(getUnitNumberPrefix(units))
  }

  async getNonSuspendResident(): Promise<void> {
    this.tab = 'notSuspended'
    await this.notSuspended.load()
  }

  /** The person can also suspend a whole tower or cluster. */
  async suspendUnit(unit?: Unit): Promise<void> {
    await openPrompt({
      heading: LANG.SUSPEND_UNIT,
      fields: {
        flat_no: { ...createUnitField(unit), choices: allUnits() },
        from_date: { type: 'date', label: LANG.FROM_DATE, required: LANG.PLEASE_SELECT_DATE },
        remarks: { type: 'lines', label: LANG.REMARKS },
      },
      okLabel: LANG.SUSPEND,
      onSave: (body) => this.saveSuspensionChange('suspend', body, LANG.UNIT_SUSPENDED_SUCCESSFULLY),
    })
  }

  async openSuspendSustainConfirm({ flat_no }: Unit): Promise<void> {
    if (!(await confirmAction(`${LANG.SUSTAIN} ${LANG.FLAT_NO} ${flat_no}`))) return
    await this.saveSuspensionChange('removeSuspendedFlat', { flat_no }, LANG.UNIT_SUSTAINED_SUCCESSFULLY)
  }

  async suspendUnitCharge(unit?: Unit): Promise<void> {
    if (!(await this.getResultIfLatest('charges', charges.load()))) return
    await openPrompt({
      heading: LANG.SUSPEND_A_CHARGE,
      fields: {
        flat_no: { ...createUnitField(unit), choices: getUnitLevelChoices('unit') },
        charge_id: { type: 'search', label: LANG.CHARGE, required: LANG.SELECT_CHARGE, choices: charges.choices },
        from: { type: 'date', label: LANG.FROM_DATE },
        to: { type: 'date', label: LANG.TO_DATE },
      },
      okLabel: LANG.SUSPEND,
      onSave: async ({ flat_no, charge_id, ...days }) => {
        const charge = charges.findById(charge_id)
        if (!validateForm(checkDate(days, charge))) return false
        if (!(await confirmAction(`${LANG.SUSPEND} ${LANG.SELECTED_CHARGE_FOR_THE_UNIT}${flat_no}`))) return false
        const body = { flat_no, charge_code: charge?.code, ...createDatesBody(days) }
        return this.saveSuspensionChange('addSuspendedCharge', body, LANG.UNIT_SUSPENDED_SUCCESSFULLY, {
          unit: String(flat_no),
        })
      },
    })
  }

  async removeSuspension({ flat_no }: Unit, charge_code: string): Promise<void> {
    if (!(await confirmAction(`${LANG.REMOVE_SUSPENSION_OF} ${LANG.SELECTED_CHARGE_FOR_THE_UNIT}${flat_no}`))) return
    const successText = LANG.CHARGE_SUSPENSION_REMOVED_SUCCESSFULLY
    await this.saveSuspensionChange('removeSuspendedCharge', { flat_no, charge_code }, successText, { unit: flat_no })
  }

  async loadLastBill({ flat_no }: Unit): Promise<void> {
    const reply = await this.getAcceptedReply('bill', DataService.getRequest(encodedPath`lastBillByFlat/${flat_no}`), {
      isAccepted: containsList,
    })
    if (!reply) return
    const [lastBill] = parseListReply<object>(reply).rows.map(parseBill)
    if (!lastBill) return toast('info', LANG.LAST_BILL_NOT_AVAILABLE_FOR_GIVEN_FLAT_NO)
    await showDetail(`${LANG.LAST_BILL} | ${flat_no}`, {
      [LANG.BILL_NO]: lastBill.bill_no,
      [LANG.BILLING_CYCLE]: fullmonthyear(lastBill.billing_month),
      [LANG.START_DATE]: formatDate(lastBill.bill_start_date),
      [LANG.END_DATE]: formatDate(lastBill.bill_end_date),
      [LANG.AMOUNT]: formatMoney(lastBill.amount),
      [LANG.TAX]: formatMoney(lastBill.tax),
    })
  }

  private async saveSuspensionChange(
    path: string,
    body: object,
    successText: string,
    unitsToList?: UnitChoice,
  ): Promise<boolean> {
    const request = () => DataService.postRequest(DataService.societyIdPath(path), body)
    const reloadList = () => this.getSuspendResident(unitsToList)
    return Boolean(
      await this.sendWrite(`${path} ${JSON.stringify(body)}`, request, {
        isAccepted: hasNoError,
        successText,
        reloadAfterwards: reloadList,
      }),
    )
  }
}

const confirmAction = (action: string) => confirmWarning([`${LANG.DO_YOU_WANT_TO} ${action} ?`])

const createUnitField = (unit?: Unit) =>
  ({
    type: 'search',
    label: LANG.UNIT,
    required: LANG.PLEASE_ENTER_UNIT_NAME_MOBILE,
    initialValue: unit?.flat_no,
  }) as const

const allUnits = () => [
  ...(['cluster', 'tower'] as const).flatMap((level) =>
    getUnitLevelChoices(level).map(({ value }) => ({ value, label: `${value}-${UNIT_LEVEL_NAMES[level]}` })),
  ),
  ...getUnitLevelChoices('unit'),
]
