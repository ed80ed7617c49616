import type { IndividualCharge } from '@/admin/billing/unit-charges/individual/individualCharge'
import { isFlagSet } from '@/common/society/records'
import { getUnits } from '../books/plans'
import { getIndividualCharges } from '../books/unitTerms'
import { applyFilters, stringifyFields, type Filter } from '../core/crudHandlers'
import { csvReply, success, type Call, type Routes, type Site } from '../core/route'

const CHARGE_FILTERS: Record<string, Filter<IndividualCharge>> = {
  user_id: 'user_id',
  tower: ({ flat_no }, tower) => flat_no.startsWith(tower),
  status: ({ active }, status) => status === 'BOTH' || isFlagSet(active) === (status === 'ACTIVE'),
}

const findIndividualCharge = (site: Site, user: unknown, charge: unknown) =>
  getIndividualCharges(site).find((entry) => entry.user_id === user && entry.billing_charges_id === Number(charge))

/** Every unit is listed, also one that has never had the charge. */
function listIndividualCharges(call: Call, site: Site): IndividualCharge[] {
  const allCharges = getUnits(site).map(
    ({ id, flat_no }): IndividualCharge =>
      findIndividualCharge(site, id, call.params.charge) ?? {
        id: null,
        user_id: id,
        flat_no,
        active: 0,
        no_of_unit: null,
      },
  )
  return applyFilters(allCharges, CHARGE_FILTERS, call, site)
}

export const individualChargeRoutes: Routes = {
  'GET main/userindividualcharges/:charge': (call, site) =>
    success(listIndividualCharges(call, site).map((entry) => stringifyFields(entry, ['data']))),
  'GET main/getindividualchargesexport/:charge': (call, site) =>
    csvReply(
      listIndividualCharges(call, site).map(({ flat_no, active, no_of_unit }) => ({ flat_no, active, no_of_unit })),
    ),
  'POST main/updateUserCycleCharges': ({ body }, site) => {
    for (const sentCharge of JSON.parse(body.data) as IndividualCharge[]) {
      const storedCharge = findIndividualCharge(site, sentCharge.user_id, sentCharge.billing_charges_id)
      const { flat_no } = getUnits(site).find(({ id }) => id === sentCharge.user_id)!
      if (storedCharge) Object.assign(storedCharge, sentCharge)
      else getIndividualCharges(site).push({ ...sentCharge, id: getIndividualCharges(site).length + 1, flat_no })
    }
    return success(undefined, 'The charges have been updated.')
  },
  // If the name of the file contains "error", one row fails. So a person can test a partly failed import.
  'POST main/importIndividual': ({ body }) => {
    const rows = [{ status: true, message: 'A-101 has been updated.' }]
    if (!/error/i.test(body.file?.name)) return success(rows, 'The file has been imported.')
    const data = [...rows, { status: false, message: 'There is no unit Z-999.' }]
    return { status: 'warning', message: 'Not all rows could be imported.', data }
  },
}
