import { getFailureReason, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { groups } from '../chartOfAccounts'
import { createDateOrderCheck, type Period } from '../period'
import { PeriodReport } from '../PeriodReport'
import { Section } from '../Section'
import { parseStatement, requestStatement, type Statement, type StatementRow } from './statement'

export interface ComparisonSearch extends Period {
  incomeGroupID?: number
  expenseGroupID?: number
}

/** One of the two compared groups. If its request is refused, `reason` says why, and the other is still shown. */
interface ComparisonSide {
  statement?: Statement
  reason?: string
}

export interface Comparison {
  income: ComparisonSide
  expense: ComparisonSide
}

export type PairedRow = Partial<Record<keyof Comparison, StatementRow>>

function toComparisonSide(reply: ApiReply): ComparisonSide {
  const statement = parseStatement(reply)
  return statement ? { statement } : { reason: getFailureReason(reply) ?? LANG.COULD_NOT_LOAD }
}

async function getIncomeExpenseReport(search: ComparisonSearch): Promise<Comparison> {
  const income = toComparisonSide(await requestStatement('group', search.incomeGroupID!, search))
  return { income, expense: toComparisonSide(await requestStatement('group', search.expenseGroupID!, search)) }
}

export const groupReportHeading = ({ incomeGroupID, expenseGroupID }: ComparisonSearch) =>
  `( ${groups.getName(incomeGroupID)}  -  ${groups.getName(expenseGroupID)} )`

/** The two entries in a row have nothing in common except their position. The shorter side ends with empty cells. */
export function pairRowsByPosition({ income, expense }: Comparison): PairedRow[] {
  const [incomeRows, expenseRows] = [income.statement?.rows ?? [], expense.statement?.rows ?? []]
  return Array.from({ length: Math.max(incomeRows.length, expenseRows.length) }, (_, at) => ({
    income: incomeRows[at],
    expense: expenseRows[at],
  }))
}

/** Shows the statements of an income group and an expense group side by side. */
export class ComparisonController extends Section {
  readonly report = this.addController(
    new PeriodReport(this.ledger.currentMonth as ComparisonSearch, {
      createChecks: (search) => [
        [!search.incomeGroupID, LANG.GROUP_NOT_SELECTED, 'incomeGroupID'],
        [!search.expenseGroupID, LANG.GROUP_NOT_SELECTED, 'expenseGroupID'],
        createDateOrderCheck(search),
      ],
      request: getIncomeExpenseReport,
      getValue: (comparison) => comparison,
    }),
  )

  override refresh(): void {
    void this.report.reload()
  }
}
