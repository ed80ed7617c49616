import { getBooks } from '../books/sampleBooks'
import { findUnit } from '../books/plans'
import { applyFilters, stringifyFields, type Filter } from '../core/crudHandlers'
import { findById } from '../core/records'
import { pagedReply, refusal, success, type Handler, type Routes, type Site } from '../core/route'
import {
  getMeterActions,
  completeDueActions,
  findMeter,
  getMeters,
  withMeter,
  requestAction,
  SOCIETY_PATH,
  UNIT_PATH,
  type StoredAction,
  type StoredMeter,
} from './store'

const toStatusFields = ({ status = null, data }: StoredMeter) => stringifyFields({ status, data }, ['data'])

const createSwitchHandler = (action: string) =>
  withMeter((meter, { query, body }, site) => {
    if (!meter.site_code) return refusal('This meter is not online, so it cannot be switched.')
    requestAction(site, meter, action, { phase: query.phase, requested_by: body.requested_by, remarks: body.remarks })
    return success(undefined, 'The request has been passed to the vendor.')
  })

const ACTION_FILTERS: Record<string, Filter<StoredAction>> = {
  unit_no: ({ unit_no }, unitPrefix) => Boolean(unit_no?.startsWith(unitPrefix)),
  action: 'action',
  statuses: 'status',
}

const listActions: Handler = (call, site) => {
  completeDueActions(site)
  return pagedReply(applyFilters(getMeterActions(site), ACTION_FILTERS, call, site), call)
}

const withAction =
  (idParameter: string, createReply: (action: StoredAction, site: Site) => unknown): Handler =>
  ({ query }, site) => {
    completeDueActions(site)
    const action = findById(getMeterActions(site), query[idParameter])
    return action ? createReply(action, site) : refusal('There is no such action.')
  }

const getLiveStatus = withAction('action_id', ({ status, unit_no, meter_type }, site) =>
  success({ status, meter: toStatusFields(findMeter(site, unit_no, meter_type)!) }),
)

const retryAction = withAction('meter_action_id', (action) => {
  Object.assign(action, { status: 'waiting', attempts: Number(action.attempts) + 1, answeredAt: Date.now() + 3000 })
  return success(undefined, 'The vendor has been asked again.')
})

/**
 * With `powercutacton`, switches off the power of units with dues on the requested plan. With `restoreaction`, switches
 * on the power of units without such dues. If the request has no `takeaction`, the meters are only counted.
 */
const switchMetersByDues: Handler = ({ body, user }, site) => {
  completeDueActions(site)
  const isRequestedUnit = (unit: string) =>
    body.flat_no_like ? unit.startsWith(body.flat_no_like) : unit === body.flat_no
  const neededSwitches = getMeters(site)
    .filter(({ unit_no, site_code }) => site_code && isRequestedUnit(unit_no))
    .flatMap((meter) => {
      const hasDues = getBooks(site).getOutstanding(findUnit(site, meter.unit_no)!, Number(body.bill_type)) > 0
      const needsSwitch = hasDues
        ? body.powercutacton && meter.status === 'UP'
        : body.restoreaction && meter.status === 'DOWN'
      return needsSwitch ? [{ meter, action: hasDues ? 'POWERCUT' : 'POWERRESTORE' }] : []
    })
  if (!neededSwitches.length) return { status: 'warning', message: 'No meter needs to be switched.' }
  if (!body.takeaction) return { status: 'info', message: `Meters that would be switched: ${neededSwitches.length}.` }
  for (const { meter, action } of neededSwitches) requestAction(site, meter, action, { requested_by: user.id })
  return success(undefined, `Meters being switched: ${neededSwitches.length}.`)
}

export const meterActionRoutes: Routes = {
  [`GET ${UNIT_PATH}/meterstatus`]: withMeter((meter) => success(toStatusFields(meter))),
  [`POST ${UNIT_PATH}/startmeter`]: createSwitchHandler('POWERRESTORE'),
  [`POST ${UNIT_PATH}/stopmeter`]: createSwitchHandler('POWERCUT'),
  [`GET ${SOCIETY_PATH}/latestmeteraction`]: listActions,
  [`GET ${SOCIETY_PATH}/actionlivestatus`]: getLiveStatus,
  [`PUT ${SOCIETY_PATH}/meteraction/lateststatus`]: withAction('id', ({ status }) =>
    success(undefined, `The vendor reports: ${status}.`),
  ),
  [`PUT ${SOCIETY_PATH}/attemptrecharge`]: retryAction,
  [`PUT ${SOCIETY_PATH}/meteraction/updateaction`]: retryAction,
  'POST main/outstandingcheckaction/society/:society': switchMetersByDues,
}
