import { today } from '@/common/format/dates'
import { sumAmounts } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { onNewDay } from '@/common/screen/onNewDay'
import { openPrompt, type Answers } from '@/common/ui/dialogs/ask'
import { askBeforeDiscarding } from '@/common/ui/dialogs/backStack'
import { validateForm } from '@/common/ui/inputs/checks'
import { allTaxAccounts } from '../chartOfAccounts'
import { LedgerService, WRITE_OPTIONS } from '../LedgerService'
import { Section } from '../Section'
import { DocumentsController } from './DocumentsController'
import {
  createEmptyGst,
  createEmptyHeader,
  createEmptyRows,
  createVoucherLines,
  getRunningTotal,
  TRANSFER_FIELDS,
} from './journalEntry'
import { callMultipleEntryTransaction, getTotal } from './voucher'

/** The form for journal vouchers, and the dialog for a transfer between two accounts. */
export class VoucherFormController extends Section {
  transactionObj = createEmptyHeader(today())
  trans = createEmptyRows()
  gst = createEmptyGst()
  withGst = false
  readonly documentsController = this.addController(new DocumentsController())
  /** The id of the last voucher that was saved. */
  ledgerDetailId?: number

  get totals() {
    const rows = [...this.trans, ...(this.withGst ? Object.values(this.gst) : [])]
    const [debit, credit] = [getRunningTotal(rows, 'debit'), getRunningTotal(rows, 'credit')]
    return { debit, credit, difference: Math.abs(sumAmounts([debit, -credit])) }
  }

  private get hasInput(): boolean {
    const { date_time, ...texts } = this.transactionObj
    const records = [texts, ...this.trans, ...Object.values(this.gst), this.documentsController.documents ?? {}]
    return records.some((record) => Object.values(record).some(Boolean))
  }

  override start(): void {
    const hasChanges = () => this.hasInput
    const isOtherSectionOpen = () => this.ledger.sectionKey !== 'voucher'
    this.onEnd(askBeforeDiscarding(hasChanges, this.clearTrasactionObj, isOtherSectionOpen))
    this.onEnd(
      onNewDay(
        (replacePreviousDay) => this.hasInput || (this.transactionObj = replacePreviousDay(this.transactionObj)),
      ),
    )
  }

  pushTransactions(): void {
    this.trans.push({})
  }

  clearTrasactionObj(): void {
    Object.assign(this, {
      transactionObj: createEmptyHeader(),
      trans: createEmptyRows(),
      gst: createEmptyGst(),
      withGst: false,
    })
    this.documentsController.clear()
  }

  async addMultiEntryTransaction(): Promise<void> {
    const lines = createVoucherLines(this.trans, this.withGst ? this.gst : undefined, allTaxAccounts.rows)
    const total_amount = getTotal(lines.credits)
    const isValid = validateForm([
      [!this.transactionObj.date_time, LANG.TRANSACTION_DATE_MANDATORY, 'date_time'],
      [total_amount !== getTotal(lines.debits), LANG.DEBIT_AND_CREDIT_MUST_BE_EQUAL, 'lines'],
    ])
    if (!isValid) return
    const voucher = { ...lines, total_amount, ...this.transactionObj }
    const sendVoucher = () =>
      callMultipleEntryTransaction({ ...voucher, documents: this.documentsController.documents })
    const reply = await this.sendWrite('post', sendVoucher, {
      ...WRITE_OPTIONS,
      beforeRequest: this.documentsController.waitForUploads,
    })
    if (!reply) return
    this.ledger.includeDateInPeriod(voucher.date_time)
    this.ledgerDetailId = reply.data?.ledger_detail?.id
    this.clearTrasactionObj()
  }

  async addTransactions(): Promise<void> {
    const fields = { ...TRANSFER_FIELDS, date_time: { ...TRANSFER_FIELDS.date_time, initialValue: today() } }
    await openPrompt({ heading: LANG.TRANSFER, fields, okLabel: LANG.SAVE, onSave: this.saveTransfer })
  }

  private async saveTransfer(form: Answers<typeof TRANSFER_FIELDS>): Promise<boolean> {
    const missingField = (['from', 'to', 'date_time'] as const).find((name) => !form[name])
    if (!validateForm([[missingField, LANG.TRANSFER_FIELDS_MANDATORY, missingField]])) return false
    const isSaved = Boolean(
      await this.sendWrite('transfer', () => LedgerService.post('addTransaction', form), WRITE_OPTIONS),
    )
    if (isSaved) this.ledger.includeDateInPeriod(form.date_time)
    return isSaved
  }
}
