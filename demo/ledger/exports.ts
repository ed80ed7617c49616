// The exported files only list the vouchers. No accounting software can import them.
import { getEntryDate, isBill, type BillOrPayment } from '../books/Books'
import { getBooks } from '../books/sampleBooks'
import { refusal, success, type Handler, type AnyRecord, type Routes } from '../core/route'
import { getFileUrl, storeFile } from '../files/routes'

const createExportHandler =
  (matches: (entry: BillOrPayment, request: AnyRecord) => boolean): Handler =>
  async ({ body }, site) => {
    const vouchers = getBooks(site).vouchers.filter(
      ({ source }) => source && matches(source, body) && (!body.plan_id || source.bill_type === body.plan_id),
    )
    if (!vouchers.length) return refusal('There is nothing to export.')
    const lines = vouchers.map(
      ({ transaction_id, date_time }) => `<voucher no="${transaction_id}" date="${date_time}"/>`,
    )
    const xml = new File([`<vouchers>\n${lines.join('\n')}\n</vouchers>`], 'export.xml', { type: 'text/xml' })
    const log = new File([`${lines.length} vouchers exported.`], 'export.log', { type: 'text/plain' })
    return success({ url: [getFileUrl(await storeFile(site, xml)), getFileUrl(await storeFile(site, log))] })
  }

const isInPeriod = (entry: BillOrPayment, { from_date, to_date }: AnyRecord) =>
  from_date <= getEntryDate(entry) && getEntryDate(entry) <= to_date

export const accountsExportRoutes: Routes = {
  'POST export/billxml/:society': createExportHandler(
    (entry, request) => isBill(entry) && `${entry.billing_month}` === request.bill_month,
  ),
  'POST export/payxml/:society': createExportHandler((entry, request) => !isBill(entry) && isInPeriod(entry, request)),
  'POST export/drcrxml/:society': createExportHandler(
    (entry, request) => !isBill(entry) && entry.type !== 'PAYMENT' && isInPeriod(entry, request),
  ),
}
