import { formatMoney, sumAmounts } from '@/common/format/money'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { getExportText, type Column } from './Column'

function getTotal<Row>(column: Column<Row>, rows: readonly Row[]): string {
  const { total = '' } = column
  if (total === true) return formatMoney(sumAmounts(rows.map((row) => getExportText(column, row))))
  return typeof total === 'string' ? total : total(rows)
}

/**
 * The line under a list, a text for each column; undefined when no column has a total. Where only a part of the list
 * was added up, its first cell says how many rows that were.
 */
export function getTotals<Row>(columns: readonly Column<Row>[], rows: readonly Row[], isWhole: boolean) {
  if (!columns.some(({ total }) => total)) return undefined
  const isOfPart = !isWhole && columns.some(({ total }) => total && typeof total !== 'string')
  const label = isOfPart ? fill(LANG.TOTAL_OF_ROWS, { count: rows.length }) : LANG.TOTAL
  const [first, ...others] = columns.map((column) => getTotal(column, rows))
  return [first ? `${label}: ${first}` : label, ...others]
}
