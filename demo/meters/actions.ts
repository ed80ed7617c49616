import { booksOf } from '../books/history'
import { findUnit } from '../books/plans'
import { applyFilters, stringifyFields, type Filter } from '../core/collection'
import { findById } from '../core/records'
import { pagedReply, refusal, success, type Handler, type Routes, type Site } from '../core/route'
import {
  actionsOf,
  catchUp,
  findMeter,
  metersOf,
  ofMeter,
  requestAction,
  SOCIETY,
  UNIT,
  type Action,
  type StoredMeter,
} from './store'

const statusOf = ({ status = null, data }: StoredMeter) => stringifyFields({ status, data }, ['data'])

const command = (action: string) =>
  ofMeter((meter, { query, body }, site) => {
    if (!meter.site_code) return refusal('This meter is not online, so it cannot be switched.')
    requestAction(site, meter, action, { phase: query.phase, requested_by: body.requested_by, remarks: body.remarks })
    return success(undefined, 'The request has been passed to the vendor.')
  })

const FILTERS: Record<string, Filter<Action>> = {
  unit_no: ({ unit_no }, start) => Boolean(unit_no?.startsWith(start)),
  action: 'action',
  statuses: 'status',
}

const log: Handler = (call, site) => {
  catchUp(site)
  return pagedReply(applyFilters(actionsOf(site), FILTERS, call, site), call)
}

const ofAction =
  (key: string, answer: (action: Action, site: Site) => unknown): Handler =>
  ({ query }, site) => {
    catchUp(site)
    const action = findById(actionsOf(site), query[key])
    return action ? answer(action, site) : refusal('There is no such action.')
  }

const liveStatus = ofAction('action_id', ({ status, unit_no, meter_type }, site) =>
  success({ status, meter: statusOf(findMeter(site, unit_no, meter_type)!) }),
)

const retry = ofAction('meter_action_id', (action) => {
  Object.assign(action, { status: 'waiting', attempts: Number(action.attempts) + 1, answeredAt: Date.now() + 3000 })
  return success(undefined, 'The vendor has been asked again.')
})

/** Cuts those who owe, and restores those who no longer do. */
const byOutstanding: Handler = ({ body, user }, site) => {
  catchUp(site)
  const isMeant = (unit: string) => (body.flat_no_like ? unit.startsWith(body.flat_no_like) : unit === body.flat_no)
  const wanted = metersOf(site)
    .filter(({ unit_no, site_code }) => site_code && isMeant(unit_no))
    .flatMap((meter) => {
      const owes = booksOf(site).outstanding(findUnit(site, meter.unit_no)!, Number(body.bill_type)) > 0
      const isDue = owes ? body.powercutacton && meter.status === 'UP' : body.restoreaction && meter.status === 'DOWN'
      return isDue ? [{ meter, action: owes ? 'POWERCUT' : 'POWERRESTORE' }] : []
    })
  if (!wanted.length) return { status: 'warning', message: 'No meter needs to be switched.' }
  if (!body.takeaction) return { status: 'info', message: `Meters that would be switched: ${wanted.length}.` }
  for (const { meter, action } of wanted) requestAction(site, meter, action, { requested_by: user.id })
  return success(undefined, `Meters being switched: ${wanted.length}.`)
}

export const meterActionRoutes: Routes = {
  [`GET ${UNIT}/meterstatus`]: ofMeter((meter) => success(statusOf(meter))),
  [`POST ${UNIT}/startmeter`]: command('POWERRESTORE'),
  [`POST ${UNIT}/stopmeter`]: command('POWERCUT'),
  [`GET ${SOCIETY}/latestmeteraction`]: log,
  [`GET ${SOCIETY}/actionlivestatus`]: liveStatus,
  [`PUT ${SOCIETY}/meteraction/lateststatus`]: ofAction('id', ({ status }) =>
    success(undefined, `The vendor reports: ${status}.`),
  ),
  [`PUT ${SOCIETY}/attemptrecharge`]: retry,
  [`PUT ${SOCIETY}/meteraction/updateaction`]: retry,
  'POST main/outstandingcheckaction/society/:society': byOutstanding,
}
