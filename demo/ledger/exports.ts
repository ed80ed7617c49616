// The files only list what a real export would hold. No accounting package could import them.
import { dateOf, isBill, type Entry } from '../books/Books'
import { booksOf } from '../books/history'
import { refusal, success, type Handler, type AnyRecord, type Routes } from '../core/route'
import { fileAddress, storeFile } from '../files/routes'

const exportOf =
  (fits: (entry: Entry, asked: AnyRecord) => boolean): Handler =>
  async ({ body }, site) => {
    const vouchers = booksOf(site).vouchers.filter(
      ({ source }) => source && fits(source, body) && (!body.plan_id || source.bill_type === body.plan_id),
    )
    if (!vouchers.length) return refusal('There is nothing to export.')
    const lines = vouchers.map(
      ({ transaction_id, date_time }) => `<voucher no="${transaction_id}" date="${date_time}"/>`,
    )
    const xml = new File([`<vouchers>\n${lines.join('\n')}\n</vouchers>`], 'export.xml', { type: 'text/xml' })
    const log = new File([`${lines.length} vouchers exported.`], 'export.log', { type: 'text/plain' })
    return success({ url: [fileAddress(await storeFile(site, xml)), fileAddress(await storeFile(site, log))] })
  }

const isWithin = (entry: Entry, { from_date, to_date }: AnyRecord) => from_date <= dateOf(entry) && dateOf(entry) <= to_date

export const accountsExportRoutes: Routes = {
  'POST export/billxml/:society': exportOf(
    (entry, asked) => isBill(entry) && `${entry.billing_month}` === asked.bill_month,
  ),
  'POST export/payxml/:society': exportOf((entry, asked) => !isBill(entry) && isWithin(entry, asked)),
  'POST export/drcrxml/:society': exportOf(
    (entry, asked) => !isBill(entry) && entry.type !== 'PAYMENT' && isWithin(entry, asked),
  ),
}
