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
  /** What the service was asked for, in words. */
  searched?: string
  /** What was typed into the list's own filter. */
  filter?: string
  /** Says that the service has more rows than these. */
  part?: string
}

/** A print is given its window, or null where the browser blocked it. */
export async function exportList<Row>(as: 'csv' | 'excel' | 'print', list: ListExport<Row>, paper?: Window | null) {
  const { title } = list
  if (as === 'csv') downloadCsv(createTableCsv(getFileLines(list)), title)
  else if (as === 'excel') download(tableToExcel(plainTable(getFileLines(list)), title), `${title}.xls`)
  else if (paper) await printSelected(createPrintout(list), title, paper)
  else toast('warning', LANG.WINDOW_BLOCKED)
}

const withoutCommas = (text: string) => (/^-?[\d,]+(\.\d+)?$/.test(text) ? text.replaceAll(',', '') : text)
const alone = (lines: readonly string[] = []) => lines.map((line) => [line])

/** Lines that say why rows are missing: the list's own filter, and pages that are not loaded. */
const getLimitTexts = <Row>({ filter, part }: ListExport<Row>) =>
  [filter && `${LANG.FILTER}: ${filter}`, part].filter((line) => line !== undefined && line !== '') as string[]

/** The limits come last, so that a plain list still begins with its headings. */
export function getFileLines<Row>(list: ListExport<Row>): string[][] {
  const { columns, rows, totals, headingLines } = list
  return [
    ...alone(headingLines),
    columns.map(({ label }) => label),
    ...rows.map((row) => columns.map((column) => getExportText(column, row))),
    ...(totals ? [totals.map(withoutCommas)] : []),
    ...alone(getLimitTexts(list)),
  ]
}

function createElement<Tag extends keyof HTMLElementTagNameMap>(tag: Tag, content: (Node | string)[], className = '') {
  const made = document.createElement(tag)
  if (className) made.className = className
  for (const part of content) made.append(part)
  return made
}

function plainTable(lines: string[][]): HTMLTableElement {
  const cell = (text: string) => createElement('td', [text])
  const rows = lines.map((texts) => createElement('tr', texts.map(cell)))
  return createElement('table', [createElement('tbody', rows)])
}

/** More columns than these do not fit an upright sheet, and a sheet on its side takes twice as many. */
const UPRIGHT_COLUMNS = 7

/** A unit or a date, which would else break at its hyphens and make every row two lines high. */
const IS_SHORT_WORD = /^\S{1,16}$/

/** The list for printing. Its head says whose list it is, what was asked for and when. */
export function createPrintout<Row>(list: ListExport<Row>): HTMLElement {
  const { title, rows, headingLines = [], searched } = list
  const isPrinted = (_: unknown, at: number) => list.columns[at]?.printed !== false
  const columns = list.columns.filter(isPrinted)
  const totals = list.totals?.filter(isPrinted)
  const line = (tag: 'th' | 'td', texts: readonly string[], className?: string) => {
    const classOf = (text: string, at: number) =>
      columns[at]?.numeric ? 'amount' : tag === 'td' && IS_SHORT_WORD.test(text) ? 'unbroken' : ''
    return createElement(
      'tr',
      texts.map((text, at) => createElement(tag, [text], classOf(text, at))),
      className,
    )
  }
  const labels = columns.map(({ label }) => label)
  const textsOf = (row: Row) => columns.map((column) => getCellText(column, row))
  // In the body, since a foot would be repeated on every sheet.
  const body = [...rows.map((row) => line('td', textsOf(row))), ...(totals ? [line('td', totals, 'totals')] : [])]
  const table = createElement(
    'table',
    [createElement('thead', [line('th', labels)]), createElement('tbody', body)],
    'printed',
  )
  if (columns.length > UPRIGHT_COLUMNS) table.classList.add('landscape')
  table.style.zoom = String(Math.min(1, (2 * UPRIGHT_COLUMNS) / columns.length))

  // A page opened by link may show another society's records than the one that this browser is signed in to.
  const society = !isPageForGuests() && readSession()?.society_name
  const origin = [society, formatDateTime(new Date())].filter(Boolean).join(' · ')
  const lines = [origin, ...headingLines, ...(searched ? [searched] : []), ...getLimitTexts(list)]
  const head = createElement('header', [
    createElement('h1', [title]),
    ...lines.map((text) => createElement('p', [text])),
  ])
  return createElement('div', [list.letterhead?.cloneNode(true) ?? '', head, table])
}
