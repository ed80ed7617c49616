import type { Advance } from '@/admin/billing/unit-charges/advances/advance'
import { parseAmount } from '@/common/format/money'
import { isFlagSet } from '@/common/society/records'
import { chargesOf } from '../books/charges'
import { findUnit, UNITS } from '../books/plans'
import { createCrudHandlers, applyFilters } from '../core/collection'
import { findById } from '../core/records'
import { pagedReply, refusal, sheetImport, success, type Routes } from '../core/route'
import { dateInMonth, timestamp } from '../core/sample'
import { perSite, lakeviewOnly } from '../core/share'

const advancesOf = lakeviewOnly((site): Advance[] => {
  const usual = { charge_id: chargesOf(site)[0]!.id, start_date: dateInMonth(-3), updated_at: timestamp() }
  const running = { total_advance: '24000.00', balance: '18000.00', cycle_amount: '2000.00', is_fixed: '0' } as const
  const fixed = { total_advance: '15000.50', balance: '15000.50', cycle_amount: null, is_fixed: 1 } as const
  return [
    { id: 1, user_id: UNITS.inAdvance.id, ...usual, ...running, end_date: null, remarks: 'Paid at possession' },
    { id: 2, user_id: UNITS.paidUp.id, ...usual, ...fixed, end_date: dateInMonth(9, 0) },
  ]
})

const historyOf = perSite((site) => structuredClone(advancesOf(site)))

const register = createCrudHandlers(advancesOf, {
  name: 'advance',
  filters: {
    user: 'user_id',
    like: ({ user_id }, start, site) => !!findUnit(site, user_id)?.flat_no.startsWith(start),
  },
  getRefusalReason: (row, others) =>
    others.some(({ user_id, charge_id }) => user_id === row.user_id && charge_id === row.charge_id) &&
    'The unit already has an advance for this charge.',
  getComputedFields(row, _, site) {
    const saved = { ...row, balance: row.balance ?? row.total_advance, updated_at: timestamp() }
    historyOf(site).unshift(saved)
    return saved
  },
})

export const advanceRoutes: Routes = {
  'GET main/getAllAdvanceCharges': (_, site) =>
    success(chargesOf(site).flatMap(({ id, name, is_advance }) => (isFlagSet(is_advance) ? { id, name } : []))),
  'GET main/getAdvanceChargeByUser/:user': register.list(),
  'GET main/getAdvanceChargeByUnitLike/:like': register.list(),
  'POST main/addAdvanceCharge': register.add,
  'POST main/updateAdvanceCharge': register.update,
  'DELETE main/deleteAdvanceCharge/:id/:forced': (call, site) => {
    const row = findById(advancesOf(site), call.params.id)
    if (row && parseAmount(row.balance) < parseAmount(row.total_advance) && call.params.forced !== '1')
      return refusal('Bills have already used this advance. Delete it all the same?')
    if (row) historyOf(site).unshift({ ...row, balance: 0, remarks: call.query.remarks, updated_at: timestamp() })
    return register.remove(call, site)
  },
  'POST main/importAdvance': sheetImport(),
  'GET main/advancecharge/history': (call, site) =>
    pagedReply(applyFilters(historyOf(site), { user_id: 'user_id', charge_id: 'charge_id' }, call, site), call),
}
