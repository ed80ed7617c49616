import { effectScope } from 'vue'
import { containsList, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import type { Controller } from '@/common/screen/Controller'
import { confirmDeletion } from '@/common/ui/dialogs/ask'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { popupMsg } from '@/common/ui/messages'
import { accounts, type Account } from '@/admin/books/account'
import { PaymentService, type AccountingPeriod } from '@/admin/services/PaymentService'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { allTaxAccounts, groups, reloadChartOfAccounts } from './chartOfAccounts'
import { LedgerService, WRITE_OPTIONS } from './LedgerService'
import { extendPeriodTo, getDefaultPeriod, type Period } from './period'
import { parseStatement, requestStatement } from './statements/statement'
import { getLedgerTransaction } from './vouchers/voucher'

type SectionController = Controller & { refresh(): void }

/**
 * The society's double-entry accounting. This controller loads what all sections need, such as the default period, and
 * contains the operations on vouchers and accounts that several lists offer. The sections are listed in sections.ts.
 */
export class IncomeExpenseController extends AdminScreen {
  private defaultDate?: AccountingPeriod
  /** The dates of the entries that were added since the screen opened. */
  private readonly newEntryDates: (string | undefined)[] = []
  private isDefaultPeriodKnown = false
  private readonly sectionControllers = new Map<string, SectionController>()

  /** The key of the open section. Another screen can open a section with `changeModWithView('income-expense', key)`. */
  get sectionKey(): string {
    const { view } = this.shell.navigation.ownPageView
    return view === 'read' ? 'accounts' : view
  }

  set sectionKey(key: string) {
    this.shell.navigation.ownPageView.view = key
  }

  /** The default period of statements and reports. Despite its name, it is usually a financial year. */
  get currentMonth(): Period {
    return getDefaultPeriod(this.defaultDate)
  }

  /**
   * The default period of the lists of entries. Unlike `currentMonth`, it includes the dates of entries that were added
   * on this screen.
   */
  get periodIncludingNewEntries(): Period {
    return this.newEntryDates.reduce<Period>((period, date) => extendPeriodTo(period, date), this.currentMonth)
  }

  /** Sections are shown only when this is true, because they need the period, the groups and the accounts. */
  get isReady(): boolean {
    return this.isDefaultPeriodKnown && Boolean(groups.value && accounts.value)
  }

  get failure(): string | undefined {
    return groups.failure ?? accounts.failure ?? allTaxAccounts.failure
  }

  override start(): void {
    void this.getDefaultAccountingPeriod()
    void reloadChartOfAccounts()
  }

  startOrRefreshSection<T extends SectionController>(create: () => T): T {
    const existingSection = this.sectionControllers.get(this.sectionKey) as T | undefined
    const section = existingSection ?? this.addController(create())
    this.sectionControllers.set(this.sectionKey, section)
    if (existingSection) section.refresh()
    // Vue stops watchers when the view that created them is closed. The section's watchers must continue, so they run
    // in a detached scope. The section stops them when it ends.
    else effectScope(true).run(section.start)
    return section
  }

  /** Ensures that the lists also show a new entry whose date is outside the default period. */
  includeDateInPeriod(date?: string): void {
    this.newEntryDates.push(date)
  }

  async showLedgerTransaction(id: number): Promise<void> {
    const request = getLedgerTransaction(id)
    const reply = await this.getAcceptedReply('voucher', request, {
      isAccepted: ({ data }) => Boolean(data?.ledger_detail),
    })
    if (!reply) return
    const dialogProps = { society: this.shell.society.societyDetail, voucher: reply.data! }
    await openDialog(() => import('./vouchers/VoucherDialog.vue'), dialogProps, { size: 'lg' })
  }

  /** `number` is the voucher number that people see. `reloadList` reloads the list that contains the voucher. */
  async deleteTransactionEntries(
    id: number | undefined,
    number: string | number | undefined,
    reloadList: () => Promise<unknown>,
  ): Promise<void> {
    if (!id) return popupMsg({ warning: LANG.SELECT_LEDGER_TO_DELETE })
    if (!(await this.confirmDeletion(`${LANG.VOUCHER} ${number ?? id}`))) return
    const request = () => LedgerService.remove('deletetransaction', { ledger_detail_id: id })
    await this.sendWrite(`delete ${id}`, request, { ...WRITE_OPTIONS, reloadAfterwards: reloadList })
  }

  confirmDeletion(...details: string[]): Promise<boolean> {
    return confirmDeletion([LANG.DO_YOU_WANT_TO_DELETE_THIS_RECORD, ...details])
  }

  /** Opens an account's statement, with its running balance, in a dialog that can print it. */
  async getAccountStatementDetails(account: Pick<Account, 'id' | 'name'>, dates: Partial<Period> = {}): Promise<void> {
    if (this.isPending('details')) return
    const period = { from: dates.from || this.currentMonth.from, to: dates.to || this.currentMonth.to }
    const reply = await this.getAcceptedReply('details', requestStatement('account', account.id, period), {
      isAccepted: containsList,
    })
    const statement = reply && parseStatement(reply)
    if (!statement) return
    if (!statement.rows.length) return popupMsg({ info: LANG.NO_ACCOUNT_STATEMENT_FOUND })
    const dialogProps = {
      society: this.shell.society.societyDetail,
      name: account.name,
      period,
      statement,
      note: reply.message,
    }
    await openDialog(() => import('./statements/DetailStatementDialog.vue'), dialogProps, { size: 'xl' })
  }

  private async getDefaultAccountingPeriod(): Promise<void> {
    // If the request fails, the current financial year is used.
    const request = PaymentService.getDefaultAccountingPeriod().catch(() => undefined)
    this.defaultDate = parseListReply<AccountingPeriod>(
      await this.getAcceptedReply('period', request, { isAccepted: containsList }),
    ).rows[0]
    this.isDefaultPeriodKnown = true
  }
}
