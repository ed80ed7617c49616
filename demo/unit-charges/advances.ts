import type { Advance } from '@/admin/billing/unit-charges/advances/advance'
import { parseAmount } from '@/common/format/money'
import { isFlagSet } from '@/common/society/records'
import { getCharges } from '../books/charges'
import { findUnit, SAMPLE_UNITS } from '../books/plans'
import { createCrudHandlers, applyFilters } from '../core/crudHandlers'
import { findById } from '../core/records'
import { pagedReply, refusal, acceptSheetImport, success, type Routes } from '../core/route'
import { dateInMonth, timestamp } from '../core/sampleHelpers'
import { perSite, lakeviewOnly } from '../core/perSite'

const getAdvances = lakeviewOnly((site): Advance[] => {
  const commonFields = { charge_id: getCharges(site)[0]!.id, start_date: dateInMonth(-3), updated_at: timestamp() }
  const partlyUsed = { total_advance: '24000.00', balance: '18000.00', cycle_amount: '2000.00', is_fixed: '0' } as const
  const unused = { total_advance: '15000.50', balance: '15000.50', cycle_amount: null, is_fixed: 1 } as const
  return [
    {
      id: 1,
      user_id: SAMPLE_UNITS.inAdvance.id,
      ...commonFields,
      ...partlyUsed,
      end_date: null,
      remarks: 'Paid at possession',
    },
    { id: 2, user_id: SAMPLE_UNITS.paidUp.id, ...commonFields, ...unused, end_date: dateInMonth(9, 0) },
  ]
})

const getAdvanceHistory = perSite((site) => structuredClone(getAdvances(site)))

const advanceHandlers = createCrudHandlers(getAdvances, {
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
    getAdvanceHistory(site).unshift(saved)
    return saved
  },
})

export const advanceRoutes: Routes = {
  'GET main/getAllAdvanceCharges': (_, site) =>
    success(getCharges(site).flatMap(({ id, name, is_advance }) => (isFlagSet(is_advance) ? { id, name } : []))),
  'GET main/getAdvanceChargeByUser/:user': advanceHandlers.list(),
  'GET main/getAdvanceChargeByUnitLike/:like': advanceHandlers.list(),
  'POST main/addAdvanceCharge': advanceHandlers.add,
  'POST main/updateAdvanceCharge': advanceHandlers.update,
  'DELETE main/deleteAdvanceCharge/:id/:forced': (call, site) => {
    const row = findById(getAdvances(site), call.params.id)
    if (row && parseAmount(row.balance) < parseAmount(row.total_advance) && call.params.forced !== '1')
      return refusal('Bills have already used this advance. Delete it all the same?')
    if (row)
      getAdvanceHistory(site).unshift({ ...row, balance: 0, remarks: call.query.remarks, updated_at: timestamp() })
    return advanceHandlers.remove(call, site)
  },
  'POST main/importAdvance': acceptSheetImport(),
  'GET main/advancecharge/history': (call, site) =>
    pagedReply(applyFilters(getAdvanceHistory(site), { user_id: 'user_id', charge_id: 'charge_id' }, call, site), call),
}
