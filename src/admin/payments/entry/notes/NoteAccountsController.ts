import { loadNoteAccounts } from '@/admin/books/paymentRequests'
import { DataService } from '@/common/http/DataService'
import { hasNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { validateForm, type Check } from '@/common/ui/inputs/checks'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { Table } from '@/common/ui/lists/Table'
import type { Draft } from '../paymentBody'
import { isDebitOrCreditNote, type EntryKind } from '../paymentEntry'
import { NOTE_ACCOUNT_FIELDS, validateAddPaymentsAccount, type NoteAccountForm, type NoteAccount } from './noteAccount'

const createAccountList = (type: NoteAccount['type']) => new LoadedList<NoteAccount>(() => loadNoteAccounts(type))

export class NoteAccountsController extends Controller {
  private readonly credits = this.addController(createAccountList('CR'))
  private readonly debits = this.addController(createAccountList('DR'))
  readonly table = new Table(() => this.paymentDrCrAccount)

  get paymentDrCrAccount(): NoteAccount[] {
    return [...this.debits.rows, ...this.credits.rows]
  }

  get failure(): string | undefined {
    return this.credits.reason ?? this.debits.reason
  }

  getAccounts(kind: EntryKind): NoteAccount[] {
    return this.getListOfKind(kind).rows
  }

  /**
   * Call this before `createAccountCheck`, which needs the list of accounts. If the list can't be loaded, a debit or
   * credit note can be saved without an account.
   */
  async reloadAccountsUnlessLoaded(kind: EntryKind): Promise<void> {
    const list = this.getListOfKind(kind)
    if (list.loading || list.reason) await list.reload()
  }

  async load(): Promise<void> {
    await Promise.all([this.credits, this.debits].map((list) => (list.lastRequest ? list.reload() : list.load())))
  }

  createAccountCheck({ kind, account, charge }: Draft): Check {
    const warningText =
      kind === 'CREDIT' ? LANG.PLEASE_SELECT_AN_ACCOUNT_FOR_CREDIT : LANG.PLEASE_SELECT_AN_ACCOUNT_FOR_DEBIT
    return [
      isDebitOrCreditNote(kind) && this.getAccounts(kind).length && !account && !charge,
      warningText,
      'noteAccount',
    ]
  }

  async addDrCrAccount(): Promise<void> {
    await openPrompt({
      heading: LANG.ADD_ACCOUNT,
      fields: NOTE_ACCOUNT_FIELDS,
      okLabel: LANG.SAVE,
      onSave: this.saveAccount,
    })
  }

  private getListOfKind(kind: EntryKind) {
    return kind === 'CREDIT' ? this.credits : this.debits
  }

  private async saveAccount(form: NoteAccountForm): Promise<boolean> {
    if (!validateForm(validateAddPaymentsAccount(form))) return false
    const sendAccount = () => DataService.postPMTRequest(DataService.societyPath('addpaymentsaccount'), form)
    if (!(await this.sendWrite(`save ${form.gl_code}`, sendAccount, { isAccepted: hasNoError }))) return false
    void this.load()
    return true
  }
}
