import { LANG } from '../language/texts'
import { toast } from '../toast'
import { download } from './download'
import { escapeFormula } from './formulas'

const quoteForCsv = (value: unknown) => `"${escapeFormula(String(value ?? '')).replaceAll('"', '""')}"`
const quoteHeadingIfNeeded = (name: string) => (/[",;\r\n]/.test(name) ? quoteForCsv(name) : escapeFormula(name))

/** Without this mark, spreadsheets assume the computer's own encoding, and show ₹ as wrong characters. */
const UTF8_BYTE_ORDER_MARK = '\uFEFF'

export const downloadCsv = (text: string, name: string) =>
  download(
    new Blob([text.startsWith(UTF8_BYTE_ORDER_MARK) ? '' : UTF8_BYTE_ORDER_MARK, text], {
      type: 'text/csv;charset=utf-8',
    }),
    `${name}.csv`,
  )

/** Returns a table as CSV text. The first of the `rows` contains the headings. Line breaks in cells become blanks. */
export function createTableCsv(rows: readonly (readonly string[])[]): string {
  const toField = (text: string) => quoteForCsv(text.replace(/\r\n?|\n/g, ' ').trim())
  return rows.map((cells) => `${cells.map(toField).join(',')}\n`).join('')
}

export function createRecordsCsv(records: readonly object[], title: string, showLabel: boolean): string {
  const lines = records.map((record) => Object.values(record).map(quoteForCsv))
  if (showLabel) lines.unshift(Object.keys(records[0] ?? {}).map(quoteHeadingIfNeeded))
  return (title && `${quoteHeadingIfNeeded(title)}\r\n\n`) + lines.map((fields) => `${fields.join(',')}\r\n`).join('')
}

export function JSONToCSV(data: readonly object[] | string, title: string, showLabel: boolean): void {
  const text = createRecordsCsv(typeof data === 'string' ? JSON.parse(data) : data, title, showLabel)
  if (text) downloadCsv(text, `MyReport_${title.replaceAll(' ', '_')}`)
  else toast('error', LANG.INVALID_DATA)
}
