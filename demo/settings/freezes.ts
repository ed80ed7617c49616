import type { Freeze } from '@/admin/settings/freezes/FreezesController'
import { isBill, type BillOrPayment } from '../books/Books'
import { createCrudHandlers } from '../core/crudHandlers'
import { toBillingMonth } from '../core/records'
import { refusal, success, type Call, type Handler, type Routes, type Site } from '../core/route'
import { DAY, dateInMonth, timestamp } from '../core/sampleHelpers'
import { lakeviewOnly } from '../core/perSite'

const createFreezeCycle = (monthsFromNow: number) => toBillingMonth(dateInMonth(monthsFromNow))

const createRequestFields = (userName: string, time = timestamp()) => ({
  requested_by: userName,
  requested_at: time,
  approved_by: null,
  freezed_at: null,
  unfreezed_at: null,
})

const freezes = lakeviewOnly((): Freeze[] => [
  {
    id: 1,
    type: 'BILL',
    freeze_cycle: createFreezeCycle(-7),
    remarks: 'Audited',
    ...createRequestFields('Nisha Bhatt', timestamp(-40 * DAY)),
    approved_by: 'Meera Nair',
    freezed_at: timestamp(-39 * DAY),
  },
  {
    id: 2,
    type: 'PAYMENT',
    freeze_cycle: Number(createFreezeCycle(-7)),
    remarks: null,
    ...createRequestFields('Nisha Bhatt', timestamp(-DAY)),
  },
])

/** Whether records of this day or month ("YYYYMM") can't be changed. A freeze also applies to all earlier months. */
export const isFrozen = (site: Site, service: 'BILL' | 'PAYMENT' | 'READING', date: string) =>
  freezes(site).some(
    ({ type, freeze_cycle, freezed_at, unfreezed_at }) =>
      type === service && freezed_at && !unfreezed_at && date.replace('-', '').slice(0, 6) <= String(freeze_cycle),
  )

export const BILLS_FROZEN = refusal('The bills of this month are frozen.')
export const PAYMENTS_FROZEN = refusal('The payments of this month are frozen.')

/** Returns the refusal if a bill, payment or note can't be changed or deleted, because its month is frozen. */
export function getFrozenRefusal(site: Site, entry: BillOrPayment) {
  if (isBill(entry)) return isFrozen(site, 'BILL', String(entry.billing_month)) && BILLS_FROZEN
  return isFrozen(site, 'PAYMENT', entry.transaction_date_time) && PAYMENTS_FROZEN
}

const freezeHandlers = createCrudHandlers(freezes, {
  name: 'freeze request',
  getComputedFields: (_, { user }) => createRequestFields(user.name),
})

const createStatusHandler =
  (message: string, getChanges: (call: Call) => Partial<Freeze>): Handler =>
  (call, site) => {
    const freeze = freezes(site).find(({ id }) => id === call.body.id)
    return freeze ? success(Object.assign(freeze, getChanges(call)), message) : refusal('There is no such freeze.')
  }

export const freezeRoutes: Routes = {
  'GET main/freezelist': freezeHandlers.list(),
  'POST main/requestfreeze': freezeHandlers.add,
  'POST main/freeze': createStatusHandler('The service is frozen.', ({ user }) => ({
    approved_by: user.name,
    freezed_at: timestamp(),
  })),
  'POST main/unfreeze': createStatusHandler('The freeze is lifted.', () => ({ unfreezed_at: timestamp() })),
}
