import { formatMoney, sumAmounts } from '@/common/format/money'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { getExportText, type Column } from './Column'

function getTotal<Row>(column: Column<Row>, rows: readonly Row[]): string {
  const { total = '' } = column
  if (total === true) return formatMoney(sumAmounts(rows.map((row) => getExportText(column, row))))
  return typeof total === 'string' ? total : total(rows)
}

/**
 * The line with the totals, a text for each column. Undefined if no column has a total. If not all rows were added up,
 * the first cell says how many were.
 */
export function createTotalsRow<Row>(columns: readonly Column<Row>[], rows: readonly Row[], coversAllRows: boolean) {
  if (!columns.some(({ total }) => total)) return undefined
  const isPartialTotal = !coversAllRows && columns.some(({ total }) => total && typeof total !== 'string')
  const label = isPartialTotal ? insertValues(LANG.TOTAL_OF_ROWS, { count: rows.length }) : LANG.TOTAL
  const [first, ...others] = columns.map((column) => getTotal(column, rows))
  return [first ? `${label}: ${first}` : label, ...others]
}
