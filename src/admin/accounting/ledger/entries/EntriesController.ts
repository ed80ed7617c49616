import { containsList, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import type { Letter } from '@/common/rights/hasRight'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { validateForm } from '@/common/ui/inputs/checks'
import { Pages } from '@/common/ui/lists/Pages'
import { popupMsg } from '@/common/ui/messages'
import type { IncomeExpenseController } from '../IncomeExpenseController'
import { bothDates, including, inOrder, type Period } from '../period'
import { Section } from '../Section'
import { gettransactions, ITEMS_PER_PAGE, type TransactionQuery } from '../vouchers/transactions'
import { readEntry, type Entry } from './entry'
import { KINDS, type EntryKind, type EntryKindName } from './kinds'

async function getEntries(query: TransactionQuery, page: number) {
  const reply = await gettransactions(query, page)
  return containsList(reply) ? { ...reply, data: parseListReply<object>(reply).rows.map(readEntry) } : reply
}

/** The entries of one kind in a period. */
export class EntriesController extends Section {
  filter: TransactionQuery = this.ledger.listedPeriod
  readonly pages = this.addController(new Pages<Entry, TransactionQuery>(getEntries, { size: ITEMS_PER_PAGE }))

  constructor(
    ledger: IncomeExpenseController,
    private readonly name: EntryKindName,
  ) {
    super(ledger)
  }

  get kind(): EntryKind {
    return KINDS[this.name]
  }

  override start(): void {
    this.refresh()
  }

  override refresh(): void {
    this.list(this.ledger.listedPeriod)
  }

  async search(): Promise<void> {
    const { filter, kind } = this
    if (validateForm([bothDates(filter), inOrder(filter)])) await this.pages.search({ ...filter, type: kind.type })
  }

  /** Without an entry, the form of a new one. */
  async edit(entry?: Entry): Promise<void> {
    if (entry && !this.validatePermission('U')) return
    const shown = { kind: this.name, entry, latest: entry && (() => this.pages.loadCurrentVersion(entry)) }
    const saved = await openDialog(() => import('./EntryDialog.vue'), shown, { size: 'lg' })
    if (!saved) return
    if (!entry) this.ledger.entered(saved.date_time)
    if (this.kind.leadsTo) this.ledger.section = this.kind.leadsTo
    else this.list(including(this.ledger.listedPeriod, saved.date_time))
  }

  async remove({ id, transaction_id }: Entry): Promise<void> {
    if (!this.validatePermission('D')) return
    await this.ledger.deleteTransactionEntries(id, transaction_id, () => this.pages.goTo(1))
  }

  async viewVendorBillData(bill: Entry): Promise<void> {
    const shown = { society: this.ledger.shell.society.societyDetail, bill }
    await openDialog(() => import('./VendorBillDialog.vue'), shown, { size: 'lg' })
  }

  private list(period: Period): void {
    this.filter = period
    void this.search()
  }

  private validatePermission(letter: Letter): boolean {
    const { module, name, moduleName = name } = this.kind
    const isAllowed = this.ledger.hasPermission(module, letter)
    if (!isAllowed) popupMsg({ warning: `${LANG.YOU_ARE_NOT_AUTHORIZED}: ${moduleName}` })
    return isAllowed
  }
}
