/*
 * Shows the statement of a selected account or group, with one separate report for each account
 * category. The selection is a single text such as "group 4", which is built in `choices` and
 * split again for the request, the heading and the account lookup. `category` decides which report
 * and which choices the screen gets. A refresh reloads the reports of all categories, not just the
 * visible one.
 */
import { accounts, getAccountsByCategory, type AccountCategory } from '@/admin/books/account'
import { LANG } from '@/common/language/texts'
import type { Choice } from '@/common/ui/inputs/fields'
import { toIdChoices } from '@/common/ui/inputs/selection'
import { CATEGORIES, getGroupByCatg, getGroupName, groups } from '../chartOfAccounts'
import { createDateOrderCheck, type Period } from '../period'
import { PeriodReport } from '../PeriodReport'
import { Section } from '../Section'
import { parseStatement, requestStatement, type StatementRow, type SubjectType } from './statement'

export interface StatementSearch extends Period {
  /** "group 4" or "account 4". The id alone is not enough, because a group and an account may have the same one. */
  selected?: string
  showDeleted: boolean
}

function parseSelectedAccountOrGroup({ selected = '' }: StatementSearch) {
  // "group 4" gives the type "group" and the id "4". The id stays text, and a change to this
  // format must also be made in `choices`.
  const [type, id = ''] = selected.split(' ')
  return { type: type as SubjectType, id }
}

/**
 * Pass the last search instead of the form if the heading must match the loaded rows, because the
 * form may have changed since.
 */
export function getStatementHeading(search: StatementSearch): string {
  const { type, id } = parseSelectedAccountOrGroup(search)
  if (type === 'group') return `GROUP [ ${groups.getName(id)} ]`
  return accounts.findById(id) ? `ACCOUNT[${accounts.getName(id)}]` : 'ACCOUNT'
}

export function findSelectedAccount(search: StatementSearch) {
  const { type, id } = parseSelectedAccountOrGroup(search)
  return type === 'account' ? accounts.findById(id) : undefined
}

/**
 * The period is spread into a new object for each report, so new dates in one category's form
 * don't change the others.
 */
const createStatementReport = (period: Period) =>
  new PeriodReport({ ...period, showDeleted: false } as StatementSearch, {
    createChecks: (search) => [
      createDateOrderCheck(search),
      [!search.selected, LANG.SELECT_ACCOUNT_OR_GROUP, 'selected'],
    ],
    request: (search) =>
      requestStatement(
        parseSelectedAccountOrGroup(search).type,
        parseSelectedAccountOrGroup(search).id,
        search,
        search.showDeleted,
      ),
    getValue: parseStatement,
  })

/** The statement of an account or a group. Each category has its own filters and result. */
export class StatementsController extends Section {
  category: AccountCategory = 'INCOME_RESIDENT'
  private readonly reports = new Map(
    CATEGORIES.map(({ value }) => [value, this.addController(createStatementReport(this.ledger.currentMonth))]),
  )

  /**
   * The `!` holds as long as `category` is one of the values in `CATEGORIES`, because the map is
   * filled from that list.
   */
  get report() {
    return this.reports.get(this.category)!
  }

  get choices(): Choice[] {
    return [
      ...getGroupByCatg(this.category).map(({ id, name }) => ({
        value: `group ${id}`,
        label: `${name} (${LANG.GROUP})`,
      })),
      ...toIdChoices(getAccountsByCategory(this.category), getGroupName).map(({ value, label }) => ({
        value: `account ${value}`,
        label,
      })),
    ]
  }

  /** Reloads the statements of all categories, because one voucher may change several of them. */
  override async refresh(): Promise<void> {
    // The reports reload at the same time, and the promise resolves after the last one has
    // finished.
    await Promise.all([...this.reports.values()].map((report) => report.reload()))
  }

  async deleteVoucher({ ledger_detail_id, transaction_id }: StatementRow): Promise<void> {
    await this.ledger.deleteTransactionEntries(ledger_detail_id, transaction_id, this.refresh)
  }
}
