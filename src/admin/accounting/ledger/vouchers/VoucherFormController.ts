import { today } from '@/common/format/dates'
import { sumAmounts } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { onNewDay } from '@/common/screen/onNewDay'
import { askQuestion, type Answers } from '@/common/ui/dialogs/ask'
import { askBeforeLeavingChanged } from '@/common/ui/dialogs/backStack'
import { validateForm } from '@/common/ui/inputs/checks'
import { allTaxAccounts } from '../chart'
import { LedgerService, SAVED } from '../LedgerService'
import { Section } from '../Section'
import { DocumentsController } from './DocumentsController'
import { blankGst, blankHeader, blankRows, linesOf, runningTotal, TRANSFER_FIELDS } from './journalEntry'
import { callMultipleEntryTransaction, getTotal } from './voucher'

/** Enters journal vouchers one after the other, and transfers between two accounts. */
export class VoucherFormController extends Section {
  transactionObj = blankHeader(today())
  trans = blankRows()
  gst = blankGst()
  withGst = false
  readonly files = this.addController(new DocumentsController())
  /** The voucher that was posted last. */
  ledgerDetailId?: number

  get totals() {
    const rows = [...this.trans, ...(this.withGst ? Object.values(this.gst) : [])]
    const [debit, credit] = [runningTotal(rows, 'debit'), runningTotal(rows, 'credit')]
    return { debit, credit, difference: Math.abs(sumAmounts([debit, -credit])) }
  }

  private get isChanged(): boolean {
    const { date_time, ...texts } = this.transactionObj
    const records = [texts, ...this.trans, ...Object.values(this.gst), this.files.documents ?? {}]
    return records.some((record) => Object.values(record).some(Boolean))
  }

  override start(): void {
    const changed = () => this.isChanged
    const behind = () => this.ledger.section !== 'voucher'
    this.onEnd(askBeforeLeavingChanged(changed, this.clearTrasactionObj, behind))
    this.onEnd(onNewDay((renewed) => this.isChanged || (this.transactionObj = renewed(this.transactionObj))))
  }

  pushTransactions(): void {
    this.trans.push({})
  }

  clearTrasactionObj(): void {
    Object.assign(this, { transactionObj: blankHeader(), trans: blankRows(), gst: blankGst(), withGst: false })
    this.files.clear()
  }

  async addMultiEntryTransaction(): Promise<void> {
    const lines = linesOf(this.trans, this.withGst ? this.gst : undefined, allTaxAccounts.rows)
    const total_amount = getTotal(lines.credits)
    const isSound = validateForm([
      [!this.transactionObj.date_time, LANG.TRANSACTION_DATE_MANDATORY, 'date_time'],
      [total_amount !== getTotal(lines.debits), LANG.DEBIT_AND_CREDIT_MUST_BE_EQUAL, 'lines'],
    ])
    if (!isSound) return
    const voucher = { ...lines, total_amount, ...this.transactionObj }
    const post = () => callMultipleEntryTransaction({ ...voucher, documents: this.files.documents })
    const reply = await this.sendWrite('post', post, {
      ...SAVED,
      beforeRequest: this.files.haveArrived,
    })
    if (!reply) return
    this.ledger.entered(voucher.date_time)
    this.ledgerDetailId = reply.data?.ledger_detail?.id
    this.clearTrasactionObj()
  }

  async addTransactions(): Promise<void> {
    const fields = { ...TRANSFER_FIELDS, date_time: { ...TRANSFER_FIELDS.date_time, initialValue: today() } }
    await askQuestion({ heading: LANG.TRANSFER, fields, okLabel: LANG.SAVE, onSave: this.transfer })
  }

  private async transfer(form: Answers<typeof TRANSFER_FIELDS>): Promise<boolean> {
    const missing = (['from', 'to', 'date_time'] as const).find((name) => !form[name])
    if (!validateForm([[missing, LANG.TRANSFER_FIELDS_MANDATORY, missing]])) return false
    const isSaved = Boolean(await this.sendWrite('transfer', () => LedgerService.post('addTransaction', form), SAVED))
    if (isSaved) this.ledger.entered(form.date_time)
    return isSaved
  }
}
