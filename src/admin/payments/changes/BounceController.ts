import { charges } from '@/admin/books/charge'
import { readPayment, type Payment } from '@/admin/books/payment'
import { getNoteAccounts, getPayments } from '@/admin/books/paymentRequests'
import { mapOf, settingsIn } from '@/admin/settings/entries'
import { today } from '@/common/format/dates'
import { money } from '@/common/format/money'
import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { briefly, quietly } from '@/common/http/quietly'
import { isList, rowsOf, rowsOrThrow } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { Loaded } from '@/common/screen/Loaded'
import { ask, type Answers, type Fields } from '@/common/ui/dialogs/ask'
import { passes } from '@/common/ui/inputs/checks'
import { choicesOf } from '@/common/ui/inputs/selection'
import { popupMsg } from '@/common/ui/messages'
import { SIDES, withCharge, type NoteAccount } from '../entry/notes/noteAccount'
import { inWords, openPaymentDetail } from '../list/columns'
import type { PaymentListController } from '../list/PaymentListController'
import { TRY_AGAIN } from '../paymentRow'

const OTHER_REASON = 'Other Reason'

/** They are stored as they stand, also the blank at the end of the third. */
const CHEQUE_BOUNCE_REASON = ['Insufficient funds', 'Signature mismatch', 'Cheque stopped ']

/**
 * A refusal is thrown, since the reversal needs an account where there are any. Where there are none the charges are
 * loaded, of which it may name one instead.
 */
async function reversalAccounts(): Promise<NoteAccount[]> {
  const accounts = (await Promise.all([getNoteAccounts('DR'), getNoteAccounts('CR')])).flatMap(rowsOrThrow<NoteAccount>)
  if (!accounts.length) await quietly(charges.load())
  return accounts
}

const bounceFields = (accounts: readonly NoteAccount[], reasons: () => string[]) =>
  ({
    remarks: {
      type: 'choice',
      label: LANG.REASON,
      choices: () => choicesOf(reasons()),
      value: CHEQUE_BOUNCE_REASON[0],
    },
    others: { type: 'text', label: LANG.REMARKS, shown: ({ remarks }) => remarks === OTHER_REASON },
    bounce_date: { type: 'date', label: LANG.BOUNCE_DATE, value: today(), needed: true },
    account: {
      type: 'choice',
      label: LANG.ACCOUNT_HEAD,
      choices: accounts.map(({ name, type }, at) => ({ value: at, label: `${name} (${SIDES[type] ?? type})` })),
      shown: () => accounts.length,
      needed: LANG.SELECT_THE_ACCOUNT_FOR_REVERSAL_ENTRY,
    },
    charge_id: { type: 'choice', label: LANG.CHARGE, choices: charges.choices, shown: () => !accounts.length },
  }) satisfies Fields

type BounceForm = Answers<ReturnType<typeof bounceFields>>

/** Takes back a cleared cheque, and names the payment that made up for it. */
export class BounceController extends Controller {
  private readonly settings = this.has(
    new Loaded(() => DataService.getPMTRequest(DataService.own('getsettings')), settingsIn),
  )

  constructor(private readonly list: PaymentListController) {
    super()
  }

  async payData(pay: Payment): Promise<void> {
    void this.settings.load()
    const accounts = await this.newest('form', reversalAccounts())
    if (!accounts) return
    const whose = `${money(pay.amount)} ${LANG.RS_PAYMENT_FOR_UNIT_NO} ${pay.flat_no}`
    const question = `${LANG.DO_YOU_WANT_TO__BOUNCE_CHEQUE_OF} ${whose}${LANG.IF_YES_THEN_PLEASE_SELECT_BOUNCE_DATE}`
    await ask({
      heading: LANG.CHEQUE_BOUNCE,
      lines: [question, inWords(pay)],
      fields: bounceFields(accounts, this.reasons),
      ok: LANG.BOUNCE,
      danger: true,
      save: (form) => this.chequeBounce(pay, form, accounts),
    })
  }

  async getReplacemntPayment(bounced: Payment): Promise<void> {
    const request = DataService.getRequest(at`getAllPaymentAfterGivenPaymentId/${bounced.id}`)
    const reply = await this.read('form', request, { accepted: isList, kind: 'info', place: 'panel' })
    if (!reply) return
    const choices = rowsOf<Payment>(reply).rows.map((later) => ({ value: later.id, label: inWords(later) }))
    if (!choices.length) return popupMsg({ info: LANG.NO_PAYMENTS_FOUND })
    await ask({
      heading: LANG.REPLACEMENT,
      lines: [`${LANG.BOUNCED_CHEQUE}: ${inWords(bounced)}`],
      fields: { id: { type: 'choice', label: LANG.PAYMENT, choices, needed: true } },
      ok: LANG.SAVE,
      save: ({ id }) => this.chequeBounceReplacement(bounced, id!),
    })
  }

  async getPaymentById(id: number): Promise<void> {
    const reply = await this.read('form', getPayments({ id }), {
      accepted: isList,
    })
    const [payment] = rowsOf<object>(reply).rows
    if (payment) await openPaymentDetail(readPayment(payment))
    else if (reply) popupMsg({ info: LANG.NO_PAYMENTS_FOUND })
  }

  /** With those for which the society charges, once they have come. The service finds the charge by the very words. */
  private reasons(): string[] {
    const charged = mapOf(this.settings.value?.bounce_debit_settings)
    return [...new Set([...CHEQUE_BOUNCE_REASON, ...Object.keys(charged ?? {}), OTHER_REASON])]
  }

  private async chequeBounce(pay: Payment, form: BounceForm, accounts: readonly NoteAccount[]): Promise<boolean> {
    const [account, charge] = [accounts[form.account ?? -1], charges.find(form.charge_id)]
    if (!passes([[accounts.length && !account, LANG.SELECT_THE_ACCOUNT_FOR_REVERSAL_ENTRY, 'account']])) return false
    const body = {
      id: pay.id,
      remarks: form.remarks === OTHER_REASON ? form.others : form.remarks,
      bounce_date: form.bounce_date,
      notify: 1,
      debit_credit_data: account ?? (charge && withCharge({ type: 'DR' }, charge)),
    }
    return this.change(pay, () => DataService.postPMTRequest(DataService.own('bouncepayment'), body))
  }

  private chequeBounceReplacement(bounced: Payment, id: number): Promise<boolean> {
    return this.change(bounced, () => DataService.getRequest(at`addChequeBounceReplacementPayment/${bounced.id}/${id}`))
  }

  private async change({ id }: Payment, request: () => Promise<unknown>): Promise<boolean> {
    const reply = await this.send(`change ${id}`, request, TRY_AGAIN)
    // Also after a refusal: somebody else may have bounced it. The dialog waits, since new rows come in on top.
    await briefly(this.list.reload())
    return Boolean(reply)
  }
}
