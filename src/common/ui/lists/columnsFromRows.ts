import { formatDate, formatServerTime } from '@/common/format/dates'
import { toSentence } from '@/common/format/wording'
import { amountColumn } from './amountColumn'
import type { Column } from './Column'

const DATE_PATTERN = /^\d{4}-\d\d-\d\d$/
const TIMESTAMP_PATTERN = /^\d{4}-\d\d-\d\d[ T]\d\d:\d\d(:\d\d)?$/
const AMOUNT_PATTERN = /^-?\d+\.\d\d$/

function formatUnknownValue(value: unknown): string {
  if (value && typeof value === 'object') return Object.values(value).map(formatUnknownValue).filter(Boolean).join(', ')
  const text = String(value ?? '')
  return (
    (DATE_PATTERN.test(text) && formatDate(text)) || (TIMESTAMP_PATTERN.test(text) && formatServerTime(text)) || text
  )
}

/**
 * Creates a column for each field that occurs in the rows, for services that may send any fields. Dates, times and
 * amounts are recognised by their format.
 */
export function createColumnsFromRows<Row extends object>(
  rows: readonly Row[],
  excludedKeys: readonly string[] = [],
): Column<Row>[] {
  const keys = [...new Set(rows.flatMap((row) => Object.keys(row)))].filter((key) => !excludedKeys.includes(key))
  return keys.map((key) => {
    const label = toSentence(key).trim()
    const getValue = (row: Row): unknown => Reflect.get(row, key)
    const values = rows.map(getValue).filter((value) => (value ?? '') !== '')
    if (values.length && values.every((value) => AMOUNT_PATTERN.test(String(value))))
      return amountColumn<Row>(key, label, (row) => getValue(row) as string)
    const numeric = values.length > 0 && values.every((value) => typeof value === 'number')
    return { key, label, numeric, text: (row) => formatUnknownValue(getValue(row)) }
  })
}
