import { LANG } from '../language/texts'
import { toast } from '../toast'
import { download } from './download'

const quoted = (value: unknown) => `"${String(value ?? '').replaceAll('"', '""')}"`

export const downloadCsv = (text: string, name: string) =>
  download(new Blob([text], { type: 'text/csv;charset=utf-8' }), `${name}.csv`)

/** A table as it is shown, its headings first: one line a row, whatever line breaks its cells have. */
export function tableCsv(rows: readonly (readonly string[])[]): string {
  const field = (text: string) => quoted(text.replace(/\r\n?|\n/g, ' ').trim())
  return rows.map((cells) => `${cells.map(field).join(',')}\n`).join('')
}

/** Records as they are, below a title; `showLabel` adds the first record's field names as headings. */
export function recordsCsv(records: readonly object[], title: string, showLabel: boolean): string {
  const heading = (name: string) => (/[",\r\n]/.test(name) ? quoted(name) : name)
  const lines = records.map((record) => Object.values(record).map(quoted))
  if (showLabel) lines.unshift(Object.keys(records[0] ?? {}).map(heading))
  return (title && `${title}\r\n\n`) + lines.map((fields) => `${fields.join(',')}\r\n`).join('')
}

export function JSONToCSV(data: readonly object[] | string, title: string, showLabel: boolean): void {
  const text = recordsCsv(typeof data === 'string' ? JSON.parse(data) : data, title, showLabel)
  if (text) downloadCsv(text, `MyReport_${title.replaceAll(' ', '_')}`)
  else toast('error', LANG.INVALID_DATA)
}
