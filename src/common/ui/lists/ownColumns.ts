import { toSentence } from '@/common/format/wording'
import type { Column } from './Column'

const textOf = (value: unknown): string =>
  value && typeof value === 'object' ? Object.values(value).map(textOf).filter(Boolean).join(', ') : String(value ?? '')

/** For rows that are shown as a service sends them: a column for each field that any of them has. */
export function ownColumns<Row extends object>(rows: readonly Row[], without: readonly string[] = []): Column<Row>[] {
  const keys = [...new Set(rows.flatMap((row) => Object.keys(row)))].filter((key) => !without.includes(key))
  return keys.map((key) => ({ key, label: toSentence(key).trim(), text: (row) => textOf(Reflect.get(row, key)) }))
}
