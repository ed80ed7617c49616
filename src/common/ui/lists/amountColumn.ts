import { parseAmount, formatMoney, sumAmounts, type Amount } from '@/common/format/money'
import type { Column } from './Column'

interface AmountOptions<Row> extends Pick<Column<Row>, 'total' | 'hidden'> {
  decimals?: number
}

type Of<Row> = (row: Row) => Amount

/**
 * Shown as "1,234.50" at the end of its cell, sorted as a number and exported without commas. A missing amount stays
 * blank. The amount is the row's field of this key, unless `of` says otherwise.
 */
export function amountColumn<Row>(
  key: keyof Row & string,
  label: string,
  of?: Of<Row>,
  options?: AmountOptions<Row>,
): Column<Row>
export function amountColumn<Row>(key: string, label: string, of: Of<Row>, options?: AmountOptions<Row>): Column<Row>
export function amountColumn<Row>(
  key: string,
  label: string,
  of: Of<Row> = (row) => row[key as keyof Row] as Amount,
  { decimals, total, hidden }: AmountOptions<Row> = {},
): Column<Row> {
  const written = (value: Amount, grouped: boolean) =>
    (value ?? '') === '' ? '' : formatMoney(value, { decimals, grouped })
  return {
    key,
    label,
    hidden,
    numeric: true,
    text: (row) => written(of(row), true),
    exportValue: (row) => written(of(row), false),
    sort: (row) => parseAmount(of(row)),
    total: total === true ? (rows) => written(sumAmounts(rows.map(of)), true) : total,
  }
}
