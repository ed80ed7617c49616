// What a bill run lacks, what it left out, and what was deleted afterwards.
import { pdfAddress } from '../bills/pdf'
import { dateOf, isBill } from '../books/Books'
import { booksOf } from '../books/history'
import { ELECTRICITY, plansOf } from '../books/plans'
import { readingsOf } from '../books/readings'
import { isDayBetween } from '../core/records'
import { pagedReply, success, type Handler, type Routes, type Site } from '../core/route'
import { timestamp } from '../core/sample'
import { billsOfMonth, draftsOfMonth, isLike, unitsLike } from './monthBills'

/** Units without a plan, and those whose bill cannot be worked out. */
function unbilled(site: Site, month = '', like?: string) {
  const drafts = draftsOfMonth(site, { month, like })
  const billed = new Set(billsOfMonth(site, { month, like }).map(({ user_id }) => user_id))
  return unitsLike(site, like).flatMap((unit) => {
    const own = drafts.filter((draft) => draft.unit === unit).map(({ draft }) => draft)
    const errors =
      plansOf(site, unit).length || billed.has(unit.id) ? own.filter((draft) => typeof draft === 'string') : ['ERBL18']
    const row = { flat_no: unit.flat_no, billing_month: month, updated_at: timestamp(), errors: JSON.stringify(errors) }
    return errors.length ? [row] : []
  })
}

const errorData: Handler = (call, site) => pagedReply(unbilled(site, call.params.month, call.params.like), call)

const proactive: Handler = ({ params, query: { fromDate = '', toDate = '9999', option = 'PT#RD#SZ#BD' } }, site) => {
  const paying = new Set(
    booksOf(site)
      .payments.filter((entry) => isDayBetween(dateOf(entry), fromDate, toDate))
      .map(({ flat_no }) => flat_no),
  )
  const read = new Set(
    readingsOf(site)
      .filter(({ date_time }) => isDayBetween(date_time, fromDate, toDate))
      .map(({ unit_no }) => unit_no),
  )
  const checked = unitsLike(site, params.like).map((unit) => {
    const plans = plansOf(site, unit)
    const isMetered = plans.some(({ id }) => id === ELECTRICITY)
    const lacks = {
      PT: !paying.has(unit.flat_no),
      RD: isMetered && !read.has(unit.flat_no),
      SZ: false,
      BD: !plans.length,
    }
    return [unit.flat_no, lacks] as const
  })
  const isListed = (lacks: object) =>
    Object.entries(lacks).some(([kind, isLacking]) => isLacking && option.includes(kind))
  return success(Object.fromEntries(checked.filter(([, lacks]) => isListed(lacks))))
}

/** Each month's first two bills were made twice, so that there is something to list before anybody deletes one. */
function cancelledBills(site: Site, month: string) {
  const doubles = billsOfMonth(site, { month, like: 'A-10', plan: '1' }).slice(0, 2)
  const samples = doubles.map((bill) => ({
    entry: { ...bill, bill_no: `${bill.bill_no}-A`, url: pdfAddress(site, bill) },
    remarks: 'Generated twice',
    by: undefined,
    at: `${bill.bill_date} 06:10:00`,
  }))
  return [...samples, ...booksOf(site).cancelled].flatMap(({ entry, remarks, by, at }) => {
    if (!isBill(entry) || String(entry.billing_month) !== month) return []
    const { flat_no, billing_month, bill_no, cur_amt, cur_tax, url } = entry
    const canceled_by = site.users.find(({ id, role }) => (by ? id === by : role === 'admin'))?.name
    return [
      { flat_no, billing_month, sequence_no: bill_no, cur_amt, cur_tax, url, remarks, canceled_by, canceled_at: at },
    ]
  })
}

export const runExceptionRoutes: Routes = {
  'GET main/getAllErrorData/:month/:page/:perPage': errorData,
  'GET main/getErrorByFlatClusterTower/:month/:like/:page/:perPage': errorData,
  'GET main/synchBillNotGeneratedReport/:month': ({ params }, site) =>
    success(unbilled(site, params.month), 'The list has been rebuilt.'),
  'GET main/:society/:like/getproactiveerrorunits': proactive,
  'GET main/cancledbill': ({ query }, site) =>
    success(cancelledBills(site, query.billing_month).filter((bill) => isLike(bill, query.units))),
}
