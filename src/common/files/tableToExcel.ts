import { isFormula } from './formulas'

/** "000123", "4/12", "12E3" or a long reference: a spreadsheet would make another number or a date of it. */
const IS_MISREAD = /^(0\d+|\+?\d{12,}|\d+[-/]\d+|\d+E\d+)$/i

const NAMESPACES =
  'xmlns:o="urn:schemas-microsoft-com:office:office" xmlns:x="urn:schemas-microsoft-com:office:excel" xmlns="http://www.w3.org/TR/REC-html40"'

/** A table, or the one that a selector names, as the data address of a page that spreadsheets open as a workbook. */
export function tableToExcel(table: Element | string, worksheetName: string): string {
  const source = typeof table === 'string' ? document.querySelector(table) : table
  const rows = source ? rowsAsShown(source) : ''
  const name = Object.assign(document.createElement('p'), { textContent: worksheetName }).innerHTML
  const sheet = `<x:Name>${name}</x:Name><x:WorksheetOptions><x:DisplayGridlines/></x:WorksheetOptions>`
  const workbook = `<x:ExcelWorkbook><x:ExcelWorksheets><x:ExcelWorksheet>${sheet}</x:ExcelWorksheet></x:ExcelWorksheets></x:ExcelWorkbook>`
  const head = `<meta charset="utf-8"><!--[if gte mso 9]><xml>${workbook}</xml><![endif]-->`
  const page = `<html ${NAMESPACES}><head>${head}</head><body><table>${rows}</table></body></html>`
  const bytes = Array.from(new TextEncoder().encode(page), (byte) => String.fromCharCode(byte))
  return `data:application/vnd.ms-excel;base64,${btoa(bytes.join(''))}`
}

/** No text becomes a formula, or is read as something else. */
function rowsAsShown(table: Element): string {
  const copy = table.cloneNode(true) as Element
  for (const cell of copy.querySelectorAll('caption, th, td')) {
    if (isFormula(cell.textContent)) cell.prepend("'")
    else if (IS_MISREAD.test(cell.textContent.trim())) cell.setAttribute('style', String.raw`mso-number-format:'\@'`)
  }
  return copy.innerHTML
}
