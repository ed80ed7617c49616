import { parseAmount, formatMoney, sumAmounts, type Amount } from '@/common/format/money'
import type { Column } from './Column'

interface AmountOptions<Row> extends Pick<Column<Row>, 'total' | 'hidden'> {
  decimals?: number
}

type GetAmount<Row> = (row: Row) => Amount

/**
 * A column whose amounts are shown as "1,234.50", sorted as numbers and exported without commas. A missing amount stays
 * blank. Without `getAmount`, the amount is the row's field with the name `key`.
 */
export function amountColumn<Row>(
  key: keyof Row & string,
  label: string,
  getAmount?: GetAmount<Row>,
  options?: AmountOptions<Row>,
): Column<Row>
export function amountColumn<Row>(
  key: string,
  label: string,
  getAmount: GetAmount<Row>,
  options?: AmountOptions<Row>,
): Column<Row>
export function amountColumn<Row>(
  key: string,
  label: string,
  getAmount: GetAmount<Row> = (row) => row[key as keyof Row] as Amount,
  { decimals, total, hidden }: AmountOptions<Row> = {},
): Column<Row> {
  const formatAmount = (value: Amount, grouped: boolean) =>
    (value ?? '') === '' ? '' : formatMoney(value, { decimals, grouped })
  return {
    key,
    label,
    hidden,
    numeric: true,
    text: (row) => formatAmount(getAmount(row), true),
    exportValue: (row) => formatAmount(getAmount(row), false),
    sort: (row) => parseAmount(getAmount(row)),
    total: total === true ? (rows) => formatAmount(sumAmounts(rows.map(getAmount)), true) : total,
  }
}
