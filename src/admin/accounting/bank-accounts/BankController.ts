import { PathSearch } from '@/admin/blocks/PathSearch'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { formatDate } from '@/common/format/dates'
import type { Amount } from '@/common/format/money'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { showDetail } from '@/common/ui/dialogs/details'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import type { BankEntry } from '../bankEntry'

export interface BankAccount {
  id: number
  bank_name: string
  branch_name?: string | null
  account_no: string
  balance: Amount
  total_income?: Amount
  total_expense?: Amount
}

export class BankController extends AdminScreen {
  view: 'read' | 'income' | 'expense' = 'read'
  readonly accounts = this.addController(new LoadedList<BankAccount>(() => DataService.getRequest('bankAccounts')))
  readonly income = this.addController(new PathSearch<BankEntry>(() => 'accountIncome'))
  readonly expense = this.addController(new PathSearch<BankEntry>(() => 'accountExpense'))

  override start(): void {
    void this.accounts.load()
  }

  /** When a list is first opened, loads the current month. The service accepts the 31st as the end of every month. */
  changeView(view: typeof this.view): void {
    this.view = view
    if (view === 'read' || this[view].lastRequest) return
    const month = formatDate(new Date(), 'YYYY-M')
    void this[view].load(`${view === 'income' ? 'accountIncome' : 'accountExpense'}/${month}-01/${month}-31`)
  }

  openItem(account: BankAccount): void {
    void showDetail(LANG.ACCOUNT_DETAIL, account)
  }
}
