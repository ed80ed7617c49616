import { containsList, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import type { RightLetter } from '@/common/rights/hasRight'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { validateForm } from '@/common/ui/inputs/checks'
import { Pages } from '@/common/ui/lists/Pages'
import { popupMsg } from '@/common/ui/messages'
import type { IncomeExpenseController } from '../IncomeExpenseController'
import { createBothDatesCheck, extendPeriodTo, createDateOrderCheck, type Period } from '../period'
import { Section } from '../Section'
import { gettransactions, ITEMS_PER_PAGE, type TransactionQuery } from '../vouchers/transactions'
import { parseEntry, type Entry } from './entry'
import { ENTRY_KINDS, type EntryKind, type EntryKindName } from './kinds'

async function loadEntries(query: TransactionQuery, page: number) {
  const reply = await gettransactions(query, page)
  return containsList(reply) ? { ...reply, data: parseListReply<object>(reply).rows.map(parseEntry) } : reply
}

/** Lists the entries of one kind, such as expenses, in a period. */
export class EntriesController extends Section {
  filter: TransactionQuery = this.ledger.periodIncludingNewEntries
  readonly pages = this.addController(new Pages<Entry, TransactionQuery>(loadEntries, { size: ITEMS_PER_PAGE }))

  constructor(
    ledger: IncomeExpenseController,
    private readonly entryKindName: EntryKindName,
  ) {
    super(ledger)
  }

  get kind(): EntryKind {
    return ENTRY_KINDS[this.entryKindName]
  }

  override start(): void {
    this.refresh()
  }

  override refresh(): void {
    this.searchPeriod(this.ledger.periodIncludingNewEntries)
  }

  async search(): Promise<void> {
    const { filter, kind } = this
    if (validateForm([createBothDatesCheck(filter), createDateOrderCheck(filter)]))
      await this.pages.search({ ...filter, type: kind.type })
  }

  async openEntryDialog(entry?: Entry): Promise<void> {
    if (entry && !this.validatePermission('U')) return
    const dialogProps = {
      kind: this.entryKindName,
      entry,
      loadLatest: entry && (() => this.pages.loadCurrentVersion(entry)),
    }
    const savedForm = await openDialog(() => import('./EntryDialog.vue'), dialogProps, { size: 'lg' })
    if (!savedForm) return
    if (!entry) this.ledger.includeDateInPeriod(savedForm.date_time)
    if (this.kind.sectionToOpenAfterSave) this.ledger.sectionKey = this.kind.sectionToOpenAfterSave
    else this.searchPeriod(extendPeriodTo(this.ledger.periodIncludingNewEntries, savedForm.date_time))
  }

  async deleteEntry({ id, transaction_id }: Entry): Promise<void> {
    if (!this.validatePermission('D')) return
    await this.ledger.deleteTransactionEntries(id, transaction_id, () => this.pages.goToPage(1))
  }

  async viewVendorBillData(bill: Entry): Promise<void> {
    const dialogProps = { society: this.ledger.shell.society.societyDetail, bill }
    await openDialog(() => import('./VendorBillDialog.vue'), dialogProps, { size: 'lg' })
  }

  private searchPeriod(period: Period): void {
    this.filter = period
    void this.search()
  }

  private validatePermission(letter: RightLetter): boolean {
    const { module, name, moduleName = name } = this.kind
    const isAllowed = this.ledger.hasPermission(module, letter)
    if (!isAllowed) popupMsg({ warning: `${LANG.YOU_ARE_NOT_AUTHORIZED}: ${moduleName}` })
    return isAllowed
  }
}
