import { JSONToCSV } from '@/common/files/csv'
import { containsList, parseListReply } from '@/common/http/reply'
import { validateForm } from '@/common/ui/inputs/checks'
import { Pages } from '@/common/ui/lists/Pages'
import { bothDates, inOrder, periodText, type Period } from '../period'
import { Section } from '../Section'
import { gettransactions, ITEMS_PER_PAGE, journalLines } from './transactions'
import type { Transaction } from './voucher'

/** The vouchers of a period, of every kind. */
export class JournalController extends Section {
  private preset = this.ledger.listedPeriod
  form = this.preset
  /** The period that is listed, and so the one that is exported. */
  asked = this.form
  readonly pages = this.addController(
    new Pages<Transaction, Period>((period, page) => gettransactions(period, page), { size: ITEMS_PER_PAGE }),
  )

  override start(): void {
    void this.search()
  }

  /** A period that nobody has chosen grows with what was entered since. */
  override refresh(): void {
    const [asked, preset, grown] = [this.asked, this.preset, this.ledger.listedPeriod].map(periodText)
    if (asked !== preset || grown === preset) return void this.pages.reload()
    this.form = this.preset = this.ledger.listedPeriod
    void this.search()
  }

  async search(): Promise<void> {
    if (validateForm([bothDates(this.form), inOrder(this.form)]))
      await this.pages.search((this.asked = { ...this.form }))
  }

  async remove({ id, transaction_id }: Transaction): Promise<void> {
    await this.ledger.deleteTransactionEntries(id, transaction_id, () => this.pages.goTo(1))
  }

  async exportTransactionsToCSV(): Promise<void> {
    const reply = await this.acceptedReply('export', gettransactions(this.asked, 1, 1), { isAccepted: containsList })
    if (reply) JSONToCSV(journalLines(parseListReply<Transaction>(reply).rows), '', true)
  }
}
