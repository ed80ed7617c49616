import { getUnits } from '../books/plans'
import { isSuspended, getSuspensions, type Suspension } from '../books/unitTerms'
import { stringifyFields } from '../core/crudHandlers'
import { pagedReply, refusal, success, type Handler, type AnyRecord, type Routes } from '../core/route'

/**
 * Creates a handler that changes the suspension of a unit. If `changeSuspension` returns a text, the request is
 * refused. A unit has a record only while it or one of its charges is suspended.
 */
const createSuspensionHandler =
  (changeSuspension: (row: Suspension, body: AnyRecord) => string | void): Handler =>
  ({ body }, site) => {
    const suspensions = getSuspensions(site)
    const suspension: Suspension = suspensions.find(({ flat_no }) => flat_no === body.flat_no) ?? {
      flat_no: body.flat_no,
      charges: {},
    }
    const reason = changeSuspension(suspension, body)
    if (reason) return refusal(reason)
    const others = suspensions.splice(0).filter((other) => other !== suspension)
    suspensions.push(...(suspension.from_date || Object.keys(suspension.charges).length ? [suspension] : []), ...others)
    return success(undefined, 'The suspension has been saved.')
  }

export const suspensionRoutes: Routes = {
  'GET main/:society/suspendedFlats': (call, site) => {
    const rows = getSuspensions(site).filter(({ flat_no }) => flat_no.startsWith(call.query.flat_no ?? ''))
    const { data, metadata } = pagedReply(rows, call)
    return success({ data: data.map((row) => stringifyFields(row, ['charges'])), metadata })
  },
  'GET main/:society/notSuspendedFlats': (_, site) =>
    success(
      getUnits(site).flatMap((unit) =>
        isSuspended(site, unit, { start_date: '9999' }) ? [] : { flat_no: unit.flat_no, name: unit.name },
      ),
    ),
  'POST main/:society/suspend': createSuspensionHandler((row, { from_date, remarks }) => {
    if (row.from_date) return 'The unit is already suspended.'
    Object.assign(row, { from_date, remarks })
  }),
  'POST main/:society/removeSuspendedFlat': createSuspensionHandler(
    (row) => void Object.assign(row, { from_date: null, charges: {} }),
  ),
  'POST main/:society/addSuspendedCharge': createSuspensionHandler((row, { charge_code, from_date, to_date }) => {
    row.charges[charge_code] = { from: from_date, to: to_date }
  }),
  'POST main/:society/removeSuspendedCharge': createSuspensionHandler(
    (row, { charge_code }) => void delete row.charges[charge_code],
  ),
}
