import { JSONToCSV } from '@/common/files/csv'
import { containsList, parseListReply } from '@/common/http/reply'
import { validateForm } from '@/common/ui/inputs/checks'
import { Pages } from '@/common/ui/lists/Pages'
import { createBothDatesCheck, createDateOrderCheck, formatPeriod, type Period } from '../period'
import { Section } from '../Section'
import { gettransactions, ITEMS_PER_PAGE, createJournalCsvRows } from './transactions'
import type { Transaction } from './voucher'

/** The vouchers of all kinds in a period. */
export class JournalController extends Section {
  private presetPeriod = this.ledger.periodIncludingNewEntries
  form = this.presetPeriod
  /** The period of the listed vouchers, which an export also uses. The form may have been changed since. */
  listedPeriod = this.form
  readonly pages = this.addController(
    new Pages<Transaction, Period>((period, page) => gettransactions(period, page), { size: ITEMS_PER_PAGE }),
  )

  override start(): void {
    void this.search()
  }

  /**
   * Reloads the list. If the person hasn't chosen a period, the list's period is first extended, so that it includes
   * the dates of entries that were added in other sections of the ledger screen.
   */
  override refresh(): void {
    const [listed, preset, extended] = [
      this.listedPeriod,
      this.presetPeriod,
      this.ledger.periodIncludingNewEntries,
    ].map(formatPeriod)
    if (listed !== preset || extended === preset) return void this.pages.reload()
    this.form = this.presetPeriod = this.ledger.periodIncludingNewEntries
    void this.search()
  }

  async search(): Promise<void> {
    if (validateForm([createBothDatesCheck(this.form), createDateOrderCheck(this.form)]))
      await this.pages.search((this.listedPeriod = { ...this.form }))
  }

  async deleteVoucher({ id, transaction_id }: Transaction): Promise<void> {
    await this.ledger.deleteTransactionEntries(id, transaction_id, () => this.pages.goToPage(1))
  }

  async exportTransactionsToCSV(): Promise<void> {
    const reply = await this.getAcceptedReply('export', gettransactions(this.listedPeriod, 1, 1), {
      isAccepted: containsList,
    })
    if (reply) JSONToCSV(createJournalCsvRows(parseListReply<Transaction>(reply).rows), '', true)
  }
}
