import { createCrudHandlers, LIST_FORMATS } from '../core/crudHandlers'
import { refusal, success, type Handler, type Routes, type Site } from '../core/route'
import { dateInMonth } from '../core/sampleHelpers'
import { perSite } from '../core/perSite'

interface Period {
  id: number
  name: string
  start_date: string
  end_date: string
  is_default: number
  status: string
}

/**
 * The current financial year and the two years before it. A financial year begins in April, so the current one began in
 * the calendar year of three months ago.
 */
const getPeriods = perSite((): Period[] =>
  [2, 1, 0].map((yearsAgo, n) => {
    const year = Number(dateInMonth(-3).slice(0, 4)) - yearsAgo
    const days = { start_date: `${year}-04-01`, end_date: `${year + 1}-03-31` }
    const name = `FY ${year}-${(year + 1) % 100}`
    return { id: n + 1, name, ...days, is_default: Number(!yearsAgo), status: yearsAgo > 1 ? 'CLOSED' : 'OPEN' }
  }),
)

export const isInClosedPeriod = (site: Site, date: string) =>
  getPeriods(site).some(
    ({ status, start_date, end_date }) => status === 'CLOSED' && start_date <= date && date <= end_date,
  )

const periodHandlers = createCrudHandlers(getPeriods, {
  name: 'accounting period',
  getRefusalReason({ name, start_date, end_date }, others) {
    if (!name || !start_date || !end_date) return 'A period needs a name, a start and an end.'
    if (end_date < start_date) return 'The period ends before it starts.'
    const overlappingPeriod = others.find((other) => other.start_date <= end_date && start_date <= other.end_date)
    return overlappingPeriod && `The period overlaps ${overlappingPeriod.name}.`
  },
  getComputedFields({ is_default = 0, status = 'OPEN' }, _, site) {
    if (is_default) getPeriods(site).forEach((period) => (period.is_default = 0))
    return { is_default, status }
  },
})

const listPeriods: Handler = (call, site) => {
  if (call.query.is_default) return success(getPeriods(site).filter(({ is_default }) => is_default))
  return LIST_FORMATS.total(getPeriods(site).toReversed(), { ...call, query: { page: call.query.pagination } })
}

const closeBooks: Handler = ({ body }, site) => {
  const period = getPeriods(site).find(({ id }) => id === body.accounting_period_id)
  if (period?.status !== 'OPEN') return refusal('There is no such open period.')
  period.status = 'CLOSED'
  return success(undefined, `The books of ${period.name} have been closed.`)
}

export const periodRoutes: Routes = {
  'GET payment/v1/society/:society/accountingperiod': listPeriods,
  'POST payment/v1/society/:society/accountingperiod': periodHandlers.add,
  'PUT payment/v1/society/:society/accountingperiod': periodHandlers.update,
  'POST payment/v1/society/:society/closebooks': closeBooks,
}
