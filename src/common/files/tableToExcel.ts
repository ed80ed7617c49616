import { isFormula } from './formulas'

/** A spreadsheet would change "000123", "4/12", "12E3" and long numbers into another number or a date. */
const TEXT_CHANGED_BY_SPREADSHEET = /^(0\d+|\+?\d{12,}|\d+[-/]\d+|\d+E\d+)$/i

const NAMESPACES =
  'xmlns:o="urn:schemas-microsoft-com:office:office" xmlns:x="urn:schemas-microsoft-com:office:excel" xmlns="http://www.w3.org/TR/REC-html40"'

/** Creates a data URL that spreadsheets open as a workbook. `table` can also be a selector. */
export function tableToExcel(table: Element | string, worksheetName: string): string {
  const tableElement = typeof table === 'string' ? document.querySelector(table) : table
  const rows = tableElement ? createSpreadsheetRowsHtml(tableElement) : ''
  const name = Object.assign(document.createElement('p'), { textContent: worksheetName }).innerHTML
  const sheet = `<x:Name>${name}</x:Name><x:WorksheetOptions><x:DisplayGridlines/></x:WorksheetOptions>`
  const workbook = `<x:ExcelWorkbook><x:ExcelWorksheets><x:ExcelWorksheet>${sheet}</x:ExcelWorksheet></x:ExcelWorksheets></x:ExcelWorkbook>`
  const head = `<meta charset="utf-8"><!--[if gte mso 9]><xml>${workbook}</xml><![endif]-->`
  const page = `<html ${NAMESPACES}><head>${head}</head><body><table>${rows}</table></body></html>`
  const bytes = Array.from(new TextEncoder().encode(page), (byte) => String.fromCharCode(byte))
  return `data:application/vnd.ms-excel;base64,${btoa(bytes.join(''))}`
}

/** Returns the rows as HTML. Protects texts that a spreadsheet would run as a formula or change, such as "007" to 7. */
function createSpreadsheetRowsHtml(table: Element): string {
  const copy = table.cloneNode(true) as Element
  for (const cell of copy.querySelectorAll('caption, th, td')) {
    if (isFormula(cell.textContent)) cell.prepend("'")
    else if (TEXT_CHANGED_BY_SPREADSHEET.test(cell.textContent.trim()))
      cell.setAttribute('style', String.raw`mso-number-format:'\@'`)
  }
  return copy.innerHTML
}
