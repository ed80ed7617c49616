import { downloadCsv, createTableCsv } from '@/common/files/csv'
import { download } from '@/common/files/download'
import { tableToExcel } from '@/common/files/tableToExcel'
import { formatDateTime } from '@/common/format/dates'
import { isPageForGuests } from '@/common/http/request'
import { LANG } from '@/common/language/texts'
import { readSession } from '@/common/session/session'
import { toast } from '@/common/toast'
import { printSelected } from '../printSelected'
import { getCellText, getExportText, type Column } from './Column'

export interface ListExport<Row> {
  title: string
  columns: readonly Column<Row>[]
  rows: readonly Row[]
  /** A text for each column. */
  totals?: readonly string[]
  headingLines?: readonly string[]
  letterhead?: Element | null
  searchDescription?: string
  /** The text by which the loaded rows are filtered in the browser. */
  filter?: string
  /** Says that the service has more rows than the loaded ones. */
  missingRowsText?: string
}

/** `printWindow` is only needed for a print. It is null if the browser blocked it. */
export async function exportList<Row>(
  format: 'csv' | 'excel' | 'print',
  list: ListExport<Row>,
  printWindow?: Window | null,
) {
  const { title } = list
  if (format === 'csv') downloadCsv(createTableCsv(getFileRows(list)), title)
  else if (format === 'excel') download(tableToExcel(createTable(getFileRows(list)), title), `${title}.xls`)
  else if (printWindow) await printSelected(createPrintout(list), title, printWindow)
  else toast('warning', LANG.WINDOW_BLOCKED)
}

const removeCommas = (text: string) => (/^-?[\d,]+(\.\d+)?$/.test(text) ? text.replaceAll(',', '') : text)
const toRowsOfOneCell = (lines: readonly string[] = []) => lines.map((line) => [line])

const getMissingRowReasons = <Row>({ filter, missingRowsText }: ListExport<Row>) =>
  [filter && `${LANG.FILTER}: ${filter}`, missingRowsText].filter(
    (line) => line !== undefined && line !== '',
  ) as string[]

/** Notes about missing rows are at the end, because other programs look for the column headings in the first lines. */
export function getFileRows<Row>(list: ListExport<Row>): string[][] {
  const { columns, rows, totals, headingLines } = list
  return [
    ...toRowsOfOneCell(headingLines),
    columns.map(({ label }) => label),
    ...rows.map((row) => columns.map((column) => getExportText(column, row))),
    ...(totals ? [totals.map(removeCommas)] : []),
    ...toRowsOfOneCell(getMissingRowReasons(list)),
  ]
}

function createElement<Tag extends keyof HTMLElementTagNameMap>(tag: Tag, content: (Node | string)[], className = '') {
  const element = document.createElement(tag)
  if (className) element.className = className
  for (const part of content) element.append(part)
  return element
}

function createTable(lines: string[][]): HTMLTableElement {
  const createCell = (text: string) => createElement('td', [text])
  const rows = lines.map((texts) => createElement('tr', texts.map(createCell)))
  return createElement('table', [createElement('tbody', rows)])
}

/** A page in portrait format has no room for more columns. Landscape format has room for twice as many. */
const MAX_PORTRAIT_COLUMNS = 7

/** A date, or a unit such as "A-101". It must not wrap at its hyphens, otherwise every row would be two lines high. */
const SHORT_WORD = /^\S{1,16}$/

/** Creates the list for printing. At the top are the society, the time, the search and the filter. */
export function createPrintout<Row>(list: ListExport<Row>): HTMLElement {
  const { title, rows, headingLines = [], searchDescription } = list
  const isPrinted = (_: unknown, at: number) => list.columns[at]?.printed !== false
  const columns = list.columns.filter(isPrinted)
  const totals = list.totals?.filter(isPrinted)
  const createRow = (tag: 'th' | 'td', texts: readonly string[], className?: string) => {
    const getClass = (text: string, at: number) =>
      columns[at]?.numeric ? 'amount' : tag === 'td' && SHORT_WORD.test(text) ? 'unbroken' : ''
    return createElement(
      'tr',
      texts.map((text, at) => createElement(tag, [text], getClass(text, at))),
      className,
    )
  }
  const labels = columns.map(({ label }) => label)
  const getTexts = (row: Row) => columns.map((column) => getCellText(column, row))
  // The totals are in the table's body, because browsers repeat a table's footer on every printed page.
  const body = [
    ...rows.map((row) => createRow('td', getTexts(row))),
    ...(totals ? [createRow('td', totals, 'totals')] : []),
  ]
  const table = createElement(
    'table',
    [createElement('thead', [createRow('th', labels)]), createElement('tbody', body)],
    'printed',
  )
  if (columns.length > MAX_PORTRAIT_COLUMNS) table.classList.add('landscape')
  table.style.zoom = String(Math.min(1, (2 * MAX_PORTRAIT_COLUMNS) / columns.length))

  // A page for guests may show another society than the one that this browser is signed in to.
  const society = !isPageForGuests() && readSession()?.society_name
  const origin = [society, formatDateTime(new Date())].filter(Boolean).join(' · ')
  const lines = [
    origin,
    ...headingLines,
    ...(searchDescription ? [searchDescription] : []),
    ...getMissingRowReasons(list),
  ]
  const head = createElement('header', [
    createElement('h1', [title]),
    ...lines.map((text) => createElement('p', [text])),
  ])
  return createElement('div', [list.letterhead?.cloneNode(true) ?? '', head, table])
}
