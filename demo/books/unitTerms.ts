// Special billing terms of single units. The samples don't affect months that are billed already.
import type { Charge } from '@/admin/books/charge'
import type { Cycle } from '@/admin/books/cycle'
import { parseRateAndTerms, getChargeTax, type CustomCharge } from '@/admin/billing/unit-charges/custom/customCharge'
import type { IndividualCharge } from '@/admin/billing/unit-charges/individual/individualCharge'
import { isFlagSet } from '@/common/society/records'
import type { Site } from '../core/route'
import { dateInMonth } from '../core/sampleHelpers'
import { lakeviewOnly } from '../core/perSite'
import { getCharges } from './charges'
import { SAMPLE_UNITS, type Unit } from './plans'

export interface Suspension {
  flat_no: string
  from_date?: string | null
  remarks?: string | null
  charges: Record<string, { from?: string | null; to?: string }>
}

const getChargeId = (site: Site, code: string) => getCharges(site).find((charge) => charge.code === code)!.id

export const getCustomCharges = lakeviewOnly((site): CustomCharge[] => {
  const createCustomCharge = (id: number, flat_no: string, code: string, charge: number | string, disabled: 0 | 1) => {
    const tax = '{"SGST":9,"IGST":0,"CGST":9}'
    return { id, flat_no, charge_id: getChargeId(site, code), disabled, charge: JSON.stringify({ charge }), tax }
  }
  return [
    { ...createCustomCharge(1, 'C-101', '302', 150, 0), data: { reference_no: 'MC/14' } },
    { ...createCustomCharge(2, 'C-102', '101', '2.90', 1), data: null },
  ]
})

export const getIndividualCharges = lakeviewOnly((site): IndividualCharge[] =>
  [SAMPLE_UNITS.twoPlans, SAMPLE_UNITS.inAdvance].map(({ id, flat_no }, n) => ({
    ...{ id: n + 1, user_id: id, flat_no, billing_charges_id: getChargeId(site, '303') },
    ...{ active: 1, no_of_unit: String(n + 1), remarks: n ? null : 'Basement, slot 14' },
  })),
)

export const getSuspensions = lakeviewOnly((): Suspension[] => [
  { flat_no: 'C-201', from_date: dateInMonth(2), remarks: 'To be handed back to the builder', charges: {} },
  { flat_no: 'C-202', charges: { 103: { from: dateInMonth(2), to: dateInMonth(5, 0) } } },
])

/** A suspension can apply to a whole tower. Then its `flat_no` is the name of the tower. */
export const isSuspended = (site: Site, unit: Unit, { start_date }: Pick<Cycle, 'start_date'>) =>
  getSuspensions(site).some(
    ({ flat_no, from_date }) => unit.flat_no.startsWith(flat_no) && from_date && from_date <= start_date,
  )

/** `count` is how often a unit pays the charge in a cycle. `rate` and `taxRates` are set if the unit has its own. */
export function getChargeTerms(site: Site, unit: Unit, charge: Charge, cycle: Cycle) {
  const chargeSuspension = getSuspensions(site).find(({ flat_no }) => flat_no === unit.flat_no)?.charges[charge.code]
  const isChargeSuspended =
    chargeSuspension &&
    (chargeSuspension.from ?? '') <= cycle.start_date &&
    cycle.start_date <= (chargeSuspension.to ?? '9999')
  const individualCharge = getIndividualCharges(site).find(
    (row) => row.user_id === unit.id && row.billing_charges_id === charge.id,
  )
  const count =
    charge.applicable !== 'INDIVIDUAL'
      ? 1
      : isFlagSet(individualCharge?.active)
        ? Number(individualCharge!.no_of_unit)
        : 0
  const customCharge = getCustomCharges(site).find(
    ({ flat_no, charge_id, disabled }) => flat_no === unit.flat_no && charge_id === charge.id && !isFlagSet(disabled),
  )
  return {
    count: isChargeSuspended ? 0 : count,
    rate: customCharge && parseRateAndTerms(customCharge).charge,
    taxRates: customCharge && getChargeTax(customCharge),
  }
}
