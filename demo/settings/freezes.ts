import type { Freeze } from '@/admin/settings/freezes/FreezesController'
import { isBill, type Entry } from '../books/Books'
import { createCrudHandlers } from '../core/collection'
import { toBillingMonth } from '../core/records'
import { refusal, success, type Call, type Handler, type Routes, type Site } from '../core/route'
import { DAY, dateInMonth, timestamp } from '../core/sample'
import { lakeviewOnly } from '../core/share'

const cycle = (monthsFromNow: number) => toBillingMonth(dateInMonth(monthsFromNow))

const requested = (by: string, at = timestamp()) => ({
  requested_by: by,
  requested_at: at,
  approved_by: null,
  freezed_at: null,
  unfreezed_at: null,
})

const freezes = lakeviewOnly((): Freeze[] => [
  {
    id: 1,
    type: 'BILL',
    freeze_cycle: cycle(-7),
    remarks: 'Audited',
    ...requested('Nisha Bhatt', timestamp(-40 * DAY)),
    approved_by: 'Meera Nair',
    freezed_at: timestamp(-39 * DAY),
  },
  { id: 2, type: 'PAYMENT', freeze_cycle: Number(cycle(-7)), remarks: null, ...requested('Nisha Bhatt', timestamp(-DAY)) },
])

/** Whether a service is closed in the month of a day, or in a month "YYYYMM". A freeze covers all months before its own. */
export const isFrozen = (site: Site, service: 'BILL' | 'PAYMENT' | 'READING', date: string) =>
  freezes(site).some(
    ({ type, freeze_cycle, freezed_at, unfreezed_at }) =>
      type === service && freezed_at && !unfreezed_at && date.replace('-', '').slice(0, 6) <= String(freeze_cycle),
  )

export const BILLS_FROZEN = refusal('The bills of this month are frozen.')
export const PAYMENTS_FROZEN = refusal('The payments of this month are frozen.')

/** Why a bill, a payment or a note can't be changed or taken out, if so. */
export function frozenBy(site: Site, entry: Entry) {
  if (isBill(entry)) return isFrozen(site, 'BILL', String(entry.billing_month)) && BILLS_FROZEN
  return isFrozen(site, 'PAYMENT', entry.transaction_date_time) && PAYMENTS_FROZEN
}

const register = createCrudHandlers(freezes, { name: 'freeze request', getComputedFields: (_, { user }) => requested(user.name) })

const step =
  (message: string, changes: (call: Call) => Partial<Freeze>): Handler =>
  (call, site) => {
    const freeze = freezes(site).find(({ id }) => id === call.body.id)
    return freeze ? success(Object.assign(freeze, changes(call)), message) : refusal('There is no such freeze.')
  }

export const freezeRoutes: Routes = {
  'GET main/freezelist': register.list(),
  'POST main/requestfreeze': register.add,
  'POST main/freeze': step('The service is frozen.', ({ user }) => ({ approved_by: user.name, freezed_at: timestamp() })),
  'POST main/unfreeze': step('The freeze is lifted.', () => ({ unfreezed_at: timestamp() })),
}
