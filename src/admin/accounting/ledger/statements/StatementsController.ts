import { accounts, getAccountsByCategory, type AccountCategory } from '@/admin/books/account'
import { LANG } from '@/common/language/texts'
import type { Choice } from '@/common/ui/inputs/fields'
import { CATEGORIES, getGroupByCatg, groups } from '../chart'
import { inOrder, type Period } from '../period'
import { PeriodReport } from '../PeriodReport'
import { Section } from '../Section'
import { readStatement, requestStatement, type StatementRow, type Subject } from './statement'

export interface StatementSearch extends Period {
  /** "group 4" or "account 4": the two count their ids apart. */
  selected?: string
  showDeleted: boolean
}

function subjectOf({ selected = '' }: StatementSearch) {
  const [of, id = ''] = selected.split(' ')
  return { of: of as Subject, id }
}

export function headingOf(search: StatementSearch): string {
  const { of, id } = subjectOf(search)
  if (of === 'group') return `GROUP [ ${groups.getName(id)} ]`
  return accounts.findById(id) ? `ACCOUNT[${accounts.getName(id)}]` : 'ACCOUNT'
}

export function accountOf(search: StatementSearch) {
  const { of, id } = subjectOf(search)
  return of === 'account' ? accounts.findById(id) : undefined
}

const statementReport = (period: Period) =>
  new PeriodReport({ ...period, showDeleted: false } as StatementSearch, {
    checks: (search) => [inOrder(search), [!search.selected, LANG.SELECT_ACCOUNT_OR_GROUP, 'selected']],
    request: (search) => requestStatement(subjectOf(search).of, subjectOf(search).id, search, search.showDeleted),
    take: readStatement,
  })

/** The statement of an account or a group. Each category keeps its own. */
export class StatementsController extends Section {
  category: AccountCategory = 'INCOME_RESIDENT'
  private readonly reports = new Map(
    CATEGORIES.map(({ value }) => [value, this.addController(statementReport(this.ledger.currentMonth))]),
  )

  get report() {
    return this.reports.get(this.category)!
  }

  /** The category's groups, then its accounts. */
  get choices(): Choice[] {
    return [
      ...getGroupByCatg(this.category).map(({ id, name }) => ({
        value: `group ${id}`,
        label: `${name} (${LANG.GROUP})`,
      })),
      ...getAccountsByCategory(this.category).map(({ id, name }) => ({ value: `account ${id}`, label: name })),
    ]
  }

  /** Reloads every category's statement, since one voucher can change several. */
  override async refresh(): Promise<void> {
    await Promise.all([...this.reports.values()].map((report) => report.reload()))
  }

  async remove({ ledger_detail_id, transaction_id }: StatementRow): Promise<void> {
    await this.ledger.deleteTransactionEntries(ledger_detail_id, transaction_id, this.refresh)
  }
}
