import { charges } from '@/admin/books/charge'
import { parsePayment, type Payment } from '@/admin/books/payment'
import { loadNoteAccounts, loadPayments } from '@/admin/books/paymentRequests'
import { parseSettingsObject, parseSettings } from '@/admin/settings/settingsEntries'
import { today } from '@/common/format/dates'
import { formatMoney } from '@/common/format/money'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { waitBriefly, ignoreFailure } from '@/common/http/ignoreFailure'
import { containsList, parseListReply, getRowsOrThrow } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { LoadedRecord } from '@/common/screen/LoadedRecord'
import { openPrompt, type Answers, type Fields } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { toChoices } from '@/common/ui/inputs/selection'
import { popupMsg } from '@/common/ui/messages'
import { NOTE_TYPE_LABELS, createAccountFromCharge, type NoteAccount } from '../entry/notes/noteAccount'
import { describePayment, openPaymentDetail } from '../list/columns'
import type { PaymentListController } from '../list/PaymentListController'
import { PAYMENT_WRITE_OPTIONS } from '../paymentRow'

const OTHER_REASON = 'Other Reason'

/** The service stores and compares these exact texts, so the space at the end of the third one must stay. */
const DEFAULT_REASONS = ['Insufficient funds', 'Signature mismatch', 'Cheque stopped ']

/**
 * If the society has accounts for debit and credit notes, the person must choose one. So this function throws if the
 * accounts can't be loaded. If the society has no such accounts, the person may choose a charge instead.
 */
async function loadNoteAccountsOrCharges(): Promise<NoteAccount[]> {
  const accounts = (await Promise.all([loadNoteAccounts('DR'), loadNoteAccounts('CR')])).flatMap(
    getRowsOrThrow<NoteAccount>,
  )
  if (!accounts.length) await ignoreFailure(charges.load())
  return accounts
}

const createBounceFields = (accounts: readonly NoteAccount[], getReasons: () => string[]) =>
  ({
    remarks: {
      type: 'choice',
      label: LANG.REASON,
      choices: () => toChoices(getReasons()),
      initialValue: DEFAULT_REASONS[0],
    },
    others: { type: 'text', label: LANG.REMARKS, isVisible: ({ remarks }) => remarks === OTHER_REASON },
    bounce_date: { type: 'date', label: LANG.BOUNCE_DATE, initialValue: today(), required: true },
    account: {
      type: 'choice',
      label: LANG.ACCOUNT_HEAD,
      choices: accounts.map(({ name, type }, index) => ({
        value: index,
        label: `${name} (${NOTE_TYPE_LABELS[type] ?? type})`,
      })),
      isVisible: () => accounts.length,
      required: LANG.SELECT_THE_ACCOUNT_FOR_REVERSAL_ENTRY,
    },
    charge_id: { type: 'choice', label: LANG.CHARGE, choices: charges.choices, isVisible: () => !accounts.length },
  }) satisfies Fields

type BounceForm = Answers<ReturnType<typeof createBounceFields>>

/** Marks a cleared cheque as bounced, and links the payment that replaced it. */
export class BounceController extends Controller {
  private readonly paymentSettings = this.addController(
    new LoadedRecord(() => DataService.getPMTRequest(DataService.societyPath('getsettings')), parseSettings),
  )

  constructor(private readonly list: PaymentListController) {
    super()
  }

  async payData(payment: Payment): Promise<void> {
    void this.paymentSettings.load()
    const accounts = await this.getResultIfLatest('form', loadNoteAccountsOrCharges())
    if (!accounts) return
    const amountAndUnit = `${formatMoney(payment.amount)} ${LANG.RS_PAYMENT_FOR_UNIT_NO} ${payment.flat_no}`
    const question = `${LANG.DO_YOU_WANT_TO__BOUNCE_CHEQUE_OF} ${amountAndUnit}${LANG.IF_YES_THEN_PLEASE_SELECT_BOUNCE_DATE}`
    await openPrompt({
      heading: LANG.CHEQUE_BOUNCE,
      lines: [question, describePayment(payment)],
      fields: createBounceFields(accounts, this.getReasons),
      okLabel: LANG.BOUNCE,
      isDangerous: true,
      onSave: (form) => this.chequeBounce(payment, form, accounts),
    })
  }

  async getReplacemntPayment(bounced: Payment): Promise<void> {
    const request = DataService.getRequest(encodedPath`getAllPaymentAfterGivenPaymentId/${bounced.id}`)
    const reply = await this.getAcceptedReply('form', request, {
      isAccepted: containsList,
      failureTone: 'info',
      place: 'panel',
    })
    if (!reply) return
    const paymentChoices = parseListReply<Payment>(reply).rows.map((listedPayment) => ({
      value: listedPayment.id,
      label: describePayment(listedPayment),
    }))
    if (!paymentChoices.length) return popupMsg({ info: LANG.NO_PAYMENTS_FOUND })
    await openPrompt({
      heading: LANG.REPLACEMENT,
      lines: [`${LANG.BOUNCED_CHEQUE}: ${describePayment(bounced)}`],
      fields: { id: { type: 'choice', label: LANG.PAYMENT, choices: paymentChoices, required: true } },
      okLabel: LANG.SAVE,
      onSave: ({ id }) => this.chequeBounceReplacement(bounced, id!),
    })
  }

  async getPaymentById(id: number): Promise<void> {
    const reply = await this.getAcceptedReply('form', loadPayments({ id }), {
      isAccepted: containsList,
    })
    const [payment] = parseListReply<object>(reply).rows
    if (payment) await openPaymentDetail(parsePayment(payment))
    else if (reply) popupMsg({ info: LANG.NO_PAYMENTS_FOUND })
  }

  /**
   * Also offers the reasons for which the society has set a bounce charge. The service finds this charge by the exact
   * text of the reason.
   */
  private getReasons(): string[] {
    const chargesByReason = parseSettingsObject(this.paymentSettings.value?.bounce_debit_settings)
    return [...new Set([...DEFAULT_REASONS, ...Object.keys(chargesByReason ?? {}), OTHER_REASON])]
  }

  private async chequeBounce(payment: Payment, form: BounceForm, accounts: readonly NoteAccount[]): Promise<boolean> {
    const [account, charge] = [accounts[form.account ?? -1], charges.findById(form.charge_id)]
    if (!validateForm([[accounts.length && !account, LANG.SELECT_THE_ACCOUNT_FOR_REVERSAL_ENTRY, 'account']]))
      return false
    const body = {
      id: payment.id,
      remarks: form.remarks === OTHER_REASON ? form.others : form.remarks,
      bounce_date: form.bounce_date,
      notify: 1,
      debit_credit_data: account ?? (charge && createAccountFromCharge({ type: 'DR' }, charge)),
    }
    return this.sendAndReloadList(payment, () =>
      DataService.postPMTRequest(DataService.societyPath('bouncepayment'), body),
    )
  }

  private chequeBounceReplacement(bounced: Payment, id: number): Promise<boolean> {
    return this.sendAndReloadList(bounced, () =>
      DataService.getRequest(encodedPath`addChequeBounceReplacementPayment/${bounced.id}/${id}`),
    )
  }

  private async sendAndReloadList({ id }: Payment, request: () => Promise<unknown>): Promise<boolean> {
    const reply = await this.sendWrite(`change ${id}`, request, PAYMENT_WRITE_OPTIONS)
    // The list is reloaded even after a refusal, because a colleague may have changed the cheque. The dialog closes
    // only after that. Otherwise the rows could move just when the person clicks one.
    await waitBriefly(this.list.reload())
    return Boolean(reply)
  }
}
