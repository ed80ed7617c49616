import { formatDate, formatServerTime } from '@/common/format/dates'
import { toSentence } from '@/common/format/wording'
import { amountColumn } from './amountColumn'
import type { Column } from './Column'

const DAY = /^\d{4}-\d\d-\d\d$/
const STAMP = /^\d{4}-\d\d-\d\d[ T]\d\d:\d\d(:\d\d)?$/
const AMOUNT = /^-?\d+\.\d\d$/

function textOf(value: unknown): string {
  if (value && typeof value === 'object') return Object.values(value).map(textOf).filter(Boolean).join(', ')
  const text = String(value ?? '')
  return (DAY.test(text) && formatDate(text)) || (STAMP.test(text) && formatServerTime(text)) || text
}

/**
 * For rows that are shown as a service sends them: a column for each field that any of them has. Days, stamps and
 * amounts are told by how they are written.
 */
export function createColumnsFromRows<Row extends object>(
  rows: readonly Row[],
  without: readonly string[] = [],
): Column<Row>[] {
  const keys = [...new Set(rows.flatMap((row) => Object.keys(row)))].filter((key) => !without.includes(key))
  return keys.map((key) => {
    const label = toSentence(key).trim()
    const valueOf = (row: Row): unknown => Reflect.get(row, key)
    const values = rows.map(valueOf).filter((value) => (value ?? '') !== '')
    if (values.length && values.every((value) => AMOUNT.test(String(value))))
      return amountColumn<Row>(key, label, (row) => valueOf(row) as string)
    const numeric = values.length > 0 && values.every((value) => typeof value === 'number')
    return { key, label, numeric, text: (row) => textOf(valueOf(row)) }
  })
}
