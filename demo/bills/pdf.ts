import { getBillLines, type Bill } from '@/admin/books/bill'
import { formatMoney, sumAmounts } from '@/common/format/money'
import { getCharges } from '../books/charges'
import { Reply, type Site } from '../core/route'
import { getFileUrl } from '../files/routes'

/** The URL contains the society id, because PDFs are opened without a session. */
const createPdfUrlBuilder =
  (kind: string) =>
  ({ societyId }: Site, { id }: { id: number }) =>
    getFileUrl(`${kind}/${societyId}/${id}.pdf`)

export const getBillPdfUrl = createPdfUrlBuilder('bills')

export const getReceiptPdfUrl = createPdfUrlBuilder('receipts')

/** Creates a PDF with one A4 page of plain text. */
export function createPdf(lines: string[]): Reply {
  const contentStream = `BT /F1 12 Tf 18 TL 60 780 Td ${lines.map((line) => `(${line.replace(/[^ -~]|[()\\]/g, ' ')}) '`).join(' ')} ET`
  const objects = [
    '<</Type/Catalog/Pages 2 0 R>>',
    '<</Type/Pages/Kids[3 0 R]/Count 1>>',
    '<</Type/Page/Parent 2 0 R/MediaBox[0 0 595 842]/Contents 4 0 R/Resources<</Font<</F1 5 0 R>>>>>>',
    `<</Length ${contentStream.length}>>\nstream\n${contentStream}\nendstream`,
    '<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>',
  ]
  let file = '%PDF-1.4\n'
  let crossReferences = 'xref\n0 6\n0000000000 65535 f \n'
  for (const [at, object] of objects.entries()) {
    crossReferences += `${String(file.length).padStart(10, '0')} 00000 n \n`
    file += `${at + 1} 0 obj\n${object}\nendobj\n`
  }
  return new Reply(
    200,
    `${file}${crossReferences}trailer<</Size 6/Root 1 0 R>>\nstartxref\n${file.length}\n%%EOF`,
    'application/pdf',
  )
}

export function createBillPdf(site: Site, bill: Bill): Reply {
  const getChargeName = (chargeId: number) => getCharges(site).find(({ id }) => id === chargeId)?.name
  return createPdf([
    `Bill ${bill.bill_no} of ${bill.bill_date}, unit ${bill.flat_no}`,
    '',
    ...getBillLines(bill).map(({ chargeId, cur }) => `${getChargeName(chargeId)}: ${formatMoney(cur.tamt)}`),
    `Tax: ${formatMoney(bill.cur_tax)}`,
    `Previous balance: ${formatMoney(bill.arears)}`,
    '',
    `Payable by ${bill.bill_due_date}: ${formatMoney(sumAmounts([bill.amount, bill.tax]))}`,
  ])
}
