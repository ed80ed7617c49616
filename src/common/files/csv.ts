import { LANG } from '../language/texts'
import { toast } from '../toast'
import { download } from './download'
import { withoutFormula } from './formulas'

const quoted = (value: unknown) => `"${withoutFormula(String(value ?? '')).replaceAll('"', '""')}"`
const heading = (name: string) => (/[",;\r\n]/.test(name) ? quoted(name) : withoutFormula(name))

/** Without it, spreadsheets read the file in the computer's own code page, and garble ₹ and every other script. */
const UTF8_MARK = '\uFEFF'

export const downloadCsv = (text: string, name: string) =>
  download(
    new Blob([text.startsWith(UTF8_MARK) ? '' : UTF8_MARK, text], { type: 'text/csv;charset=utf-8' }),
    `${name}.csv`,
  )

/** A table as it is shown, its headings first: one line a row, whatever line breaks its cells have. */
export function tableCsv(rows: readonly (readonly string[])[]): string {
  const field = (text: string) => quoted(text.replace(/\r\n?|\n/g, ' ').trim())
  return rows.map((cells) => `${cells.map(field).join(',')}\n`).join('')
}

/** Records as they are, below a title; `showLabel` adds the first record's field names as headings. */
export function recordsCsv(records: readonly object[], title: string, showLabel: boolean): string {
  const lines = records.map((record) => Object.values(record).map(quoted))
  if (showLabel) lines.unshift(Object.keys(records[0] ?? {}).map(heading))
  return (title && `${heading(title)}\r\n\n`) + lines.map((fields) => `${fields.join(',')}\r\n`).join('')
}

export function JSONToCSV(data: readonly object[] | string, title: string, showLabel: boolean): void {
  const text = recordsCsv(typeof data === 'string' ? JSON.parse(data) : data, title, showLabel)
  if (text) downloadCsv(text, `MyReport_${title.replaceAll(' ', '_')}`)
  else toast('error', LANG.INVALID_DATA)
}
