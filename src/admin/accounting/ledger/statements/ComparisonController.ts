import { getFailureReason, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { groups } from '../chart'
import { inOrder, type Period } from '../period'
import { PeriodReport } from '../PeriodReport'
import { Section } from '../Section'
import { readStatement, requestStatement, type Statement, type StatementRow } from './statement'

export interface ComparisonSearch extends Period {
  incomeGroupID?: number
  expenseGroupID?: number
}

/** One side may be refused while the other is there. */
interface Side {
  statement?: Statement
  reason?: string
}

export interface Comparison {
  income: Side
  expense: Side
}

export type PairedRow = Partial<Record<keyof Comparison, StatementRow>>

function sideOf(reply: ApiReply): Side {
  const statement = readStatement(reply)
  return statement ? { statement } : { reason: getFailureReason(reply) ?? LANG.COULD_NOT_LOAD }
}

async function getIncomeExpenseReport(search: ComparisonSearch): Promise<Comparison> {
  const income = sideOf(await requestStatement('group', search.incomeGroupID!, search))
  return { income, expense: sideOf(await requestStatement('group', search.expenseGroupID!, search)) }
}

export const groupReportHeading = ({ incomeGroupID, expenseGroupID }: ComparisonSearch) =>
  `( ${groups.getName(incomeGroupID)}  -  ${groups.getName(expenseGroupID)} )`

/** The shorter side ends in blanks. */
export function pairedRows({ income, expense }: Comparison): PairedRow[] {
  const [left, right] = [income.statement?.rows ?? [], expense.statement?.rows ?? []]
  return Array.from({ length: Math.max(left.length, right.length) }, (_, at) => ({
    income: left[at],
    expense: right[at],
  }))
}

/** An income group beside an expense group. */
export class ComparisonController extends Section {
  readonly report = this.addController(
    new PeriodReport(this.ledger.currentMonth as ComparisonSearch, {
      checks: (search) => [
        [!search.incomeGroupID, LANG.GROUP_NOT_SELECTED, 'incomeGroupID'],
        [!search.expenseGroupID, LANG.GROUP_NOT_SELECTED, 'expenseGroupID'],
        inOrder(search),
      ],
      request: getIncomeExpenseReport,
      take: (comparison) => comparison,
    }),
  )

  override refresh(): void {
    void this.report.reload()
  }
}
