import { downloadCsv, tableCsv } from '@/common/files/csv'
import { download } from '@/common/files/download'
import { tableToExcel } from '@/common/files/tableToExcel'
import { printSelected } from '../printSelected'
import { cellText, type Column } from './Column'

/** The headings, then each row's texts. */
export function listTexts<Row>(columns: readonly Column<Row>[], rows: readonly Row[]): string[][] {
  return [columns.map(({ label }) => label), ...rows.map((row) => columns.map((column) => cellText(column, row)))]
}

export async function exportList(as: 'csv' | 'excel' | 'print', texts: string[][], title: string): Promise<void> {
  if (as === 'csv') return downloadCsv(tableCsv(texts), title)
  const table = plainTable(texts)
  if (as === 'excel') return download(tableToExcel(table, title), `${title}.xls`)

  table.createCaption().textContent = title
  const sheet = document.createElement('div')
  sheet.append(table)
  await printSelected(sheet, title)
}

function plainTable([headings = [], ...rows]: string[][]): HTMLTableElement {
  const table = Object.assign(document.createElement('table'), { className: 'printed' })
  const addRow = (section: HTMLTableSectionElement, tag: string, texts: string[]) =>
    section
      .insertRow()
      .append(...texts.map((textContent) => Object.assign(document.createElement(tag), { textContent })))
  addRow(table.createTHead(), 'th', headings)
  const body = table.createTBody()
  for (const texts of rows) addRow(body, 'td', texts)
  return table
}
