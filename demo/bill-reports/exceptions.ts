// Reports on units without a bill, on missing data, and on deleted bills.
import { getBillPdfUrl } from '../bills/pdf'
import { getEntryDate, isBill } from '../books/Books'
import { getBooks } from '../books/sampleBooks'
import { ELECTRICITY_PLAN, getUnitPlans } from '../books/plans'
import { getReadings } from '../books/readings'
import { isDayBetween } from '../core/records'
import { pagedReply, success, type Handler, type Routes, type Site } from '../core/route'
import { timestamp } from '../core/sampleHelpers'
import { getMonthBills, createMonthDrafts, hasUnitPrefix, getUnitsByPrefix } from './monthBills'

/** Units without a plan, and units whose bill can't be calculated. */
function findUnbilledUnits(site: Site, month = '', like?: string) {
  const drafts = createMonthDrafts(site, { month, like })
  const billedUserIds = new Set(getMonthBills(site, { month, like }).map(({ user_id }) => user_id))
  return getUnitsByPrefix(site, like).flatMap((unit) => {
    const unitDrafts = drafts.filter((draft) => draft.unit === unit).map(({ draft }) => draft)
    const errors =
      getUnitPlans(site, unit).length || billedUserIds.has(unit.id)
        ? unitDrafts.filter((draft) => typeof draft === 'string')
        : ['ERBL18']
    const row = { flat_no: unit.flat_no, billing_month: month, updated_at: timestamp(), errors: JSON.stringify(errors) }
    return errors.length ? [row] : []
  })
}

const listUnbilledUnits: Handler = (call, site) =>
  pagedReply(findUnbilledUnits(site, call.params.month, call.params.like), call)

const listMissingData: Handler = (
  { params, query: { fromDate = '', toDate = '9999', option = 'PT#RD#SZ#BD' } },
  site,
) => {
  const unitsWithPayment = new Set(
    getBooks(site)
      .payments.filter((entry) => isDayBetween(getEntryDate(entry), fromDate, toDate))
      .map(({ flat_no }) => flat_no),
  )
  const unitsWithReading = new Set(
    getReadings(site)
      .filter(({ date_time }) => isDayBetween(date_time, fromDate, toDate))
      .map(({ unit_no }) => unit_no),
  )
  const checkedUnits = getUnitsByPrefix(site, params.like).map((unit) => {
    const plans = getUnitPlans(site, unit)
    const isMetered = plans.some(({ id }) => id === ELECTRICITY_PLAN)
    const missingData = {
      PT: !unitsWithPayment.has(unit.flat_no),
      RD: isMetered && !unitsWithReading.has(unit.flat_no),
      SZ: false,
      BD: !plans.length,
    }
    return [unit.flat_no, missingData] as const
  })
  const lacksRequestedData = (missingData: object) =>
    Object.entries(missingData).some(([kind, isLacking]) => isLacking && option.includes(kind))
  return success(Object.fromEntries(checkedUnits.filter(([, missingData]) => lacksRequestedData(missingData))))
}

/**
 * To fill the report, the demo site adds samples: copies of two bills of the month that were deleted because they were
 * generated twice.
 */
function getCancelledBills(site: Site, month: string) {
  const duplicates = getMonthBills(site, { month, like: 'A-10', plan: '1' }).slice(0, 2)
  const samples = duplicates.map((bill) => ({
    entry: { ...bill, bill_no: `${bill.bill_no}-A`, url: getBillPdfUrl(site, bill) },
    remarks: 'Generated twice',
    cancelledBy: undefined,
    cancelledAt: `${bill.bill_date} 06:10:00`,
  }))
  return [...samples, ...getBooks(site).cancelled].flatMap(({ entry, remarks, cancelledBy, cancelledAt }) => {
    if (!isBill(entry) || String(entry.billing_month) !== month) return []
    const { flat_no, billing_month, bill_no, cur_amt, cur_tax, url } = entry
    const canceled_by = site.users.find(({ id, role }) => (cancelledBy ? id === cancelledBy : role === 'admin'))?.name
    return [
      {
        flat_no,
        billing_month,
        sequence_no: bill_no,
        cur_amt,
        cur_tax,
        url,
        remarks,
        canceled_by,
        canceled_at: cancelledAt,
      },
    ]
  })
}

export const runExceptionRoutes: Routes = {
  'GET main/getAllErrorData/:month/:page/:perPage': listUnbilledUnits,
  'GET main/getErrorByFlatClusterTower/:month/:like/:page/:perPage': listUnbilledUnits,
  'GET main/synchBillNotGeneratedReport/:month': ({ params }, site) =>
    success(findUnbilledUnits(site, params.month), 'The list has been rebuilt.'),
  'GET main/:society/:like/getproactiveerrorunits': listMissingData,
  'GET main/cancledbill': ({ query }, site) =>
    success(getCancelledBills(site, query.billing_month).filter((bill) => hasUnitPrefix(bill, query.units))),
}
