import { createHash } from 'node:crypto'
import type { Bill } from '@/admin/books/bill'
import { isFlagSet } from '@/common/society/records'
import { getBooks } from '../books/sampleBooks'
import { applyFilters, type Filter } from '../core/crudHandlers'
import { findById } from '../core/records'
import { refusal, success, type Handler, type Routes } from '../core/route'

const BILL_FILTERS: Record<string, Filter<Bill>> = {
  bill_ids: 'id',
  user_ids: 'user_id',
  bill_type: 'bill_type',
  billing_month: 'billing_month',
  unit_like: ({ flat_no }, start) => flat_no.startsWith(start),
}

const MISSING_GSTIN_ERROR = {
  error_source: 'Portal',
  ErrorDetails: [{ error_source: 'Buyer', error_message: 'The GSTIN is missing' }],
}

/** Only a customer with a GSTIN gets an e-invoice. */
const generateIrns: Handler = (call, site) => {
  const plan = findById(site.society.billTypes, call.body.bill_type)
  if (!isFlagSet(plan?.custom_bill_config?.irn_config?.enable)) return refusal('This plan has no e-invoices.')
  const bills = applyFilters(getBooks(site).bills, BILL_FILTERS, call, site).filter(({ irn }) => !irn)
  if (!bills.length) return success(refusal('No bill is waiting for an IRN.'))
  const [billsWithIrn, failedBills]: Record<number, object>[] = [{}, {}]
  for (const bill of bills) {
    if (bill.bill_data?.user?.gstin_no) bill.irn = createHash('sha256').update(bill.bill_no).digest('hex')
    if (bill.irn) billsWithIrn![bill.id] = { sequence: bill.bill_no }
    else failedBills![bill.id] = { ...MISSING_GSTIN_ERROR, error_message: `Bill ${bill.bill_no}` }
  }
  return success({ status: 'success', s: billsWithIrn, e: failedBills })
}

const reportIrns: Handler = (call, site) => {
  const bills = applyFilters(getBooks(site).bills, BILL_FILTERS, call, site)
  if (!Number(call.query.get_data))
    return success({ ids: String(bills.length), irns: bills.filter(({ irn }) => irn).length })
  return success(
    bills.map(({ flat_no, bill_no, irn, cur_amt, cur_tax, url, created_at }) => {
      return { flat_no, bill_no, irn, cur_amt, cur_tax, url, created_at }
    }),
  )
}

export const eInvoiceRoutes: Routes = { 'POST main/generateirn': generateIrns, 'GET main/getIrnGenReport': reportIrns }
