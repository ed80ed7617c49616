import { LANG } from '../language/texts'
import { toast } from '../toast'
import { download } from './download'
import { escapeFormula } from './formulas'

const quoteForCsv = (value: unknown) => `"${escapeFormula(String(value ?? '')).replaceAll('"', '""')}"`
const formatHeading = (name: string) => (/[",;\r\n]/.test(name) ? quoteForCsv(name) : escapeFormula(name))

/** Without it, spreadsheets read the file in the computer's own code page, and garble ₹ and every other script. */
const UTF8_MARK = '\uFEFF'

export const downloadCsv = (text: string, name: string) =>
  download(
    new Blob([text.startsWith(UTF8_MARK) ? '' : UTF8_MARK, text], { type: 'text/csv;charset=utf-8' }),
    `${name}.csv`,
  )

/** A table as it is shown, its headings first: one line a row, whatever line breaks its cells have. */
export function createTableCsv(rows: readonly (readonly string[])[]): string {
  const field = (text: string) => quoteForCsv(text.replace(/\r\n?|\n/g, ' ').trim())
  return rows.map((cells) => `${cells.map(field).join(',')}\n`).join('')
}

/** Records as they are, below a title; `showLabel` adds the first record's field names as headings. */
export function createRecordsCsv(records: readonly object[], title: string, showLabel: boolean): string {
  const lines = records.map((record) => Object.values(record).map(quoteForCsv))
  if (showLabel) lines.unshift(Object.keys(records[0] ?? {}).map(formatHeading))
  return (title && `${formatHeading(title)}\r\n\n`) + lines.map((fields) => `${fields.join(',')}\r\n`).join('')
}

export function JSONToCSV(data: readonly object[] | string, title: string, showLabel: boolean): void {
  const text = createRecordsCsv(typeof data === 'string' ? JSON.parse(data) : data, title, showLabel)
  if (text) downloadCsv(text, `MyReport_${title.replaceAll(' ', '_')}`)
  else toast('error', LANG.INVALID_DATA)
}
