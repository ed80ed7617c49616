import { getUnits } from '../books/plans'
import { applyFilters, type Filter } from '../core/crudHandlers'
import { csvReply, type Call, type AnyRecord, type Routes, type Site } from '../core/route'
import { toUnitRecord } from '../units/register'

const matchesFlag =
  (test: (unit: AnyRecord) => unknown): Filter<AnyRecord> =>
  (unit, flag) =>
    Boolean(test(unit)) === (flag === '1')

const FILTERS = {
  tenant: matchesFlag((unit) => Number(unit.tenant)),
  isVacant: matchesFlag((unit) => Number(unit.is_vacant)),
  email: matchesFlag((unit) => !unit.email),
  phone: matchesFlag((unit) => !unit.phone_no),
  tenantEmail: matchesFlag((unit) => !unit.alt_email),
  tenantPhone: matchesFlag((unit) => !unit.alt_phone_no),
  lastLoggedin: matchesFlag((unit) => unit.id % 9 === 0),
}

function findOccupants(call: Call, site: Site) {
  const units = getUnits(site).map((unit) => toUnitRecord(site, unit))
  return applyFilters(units, FILTERS, call, site)
}

export const occupancyRoutes: Routes = {
  'GET main/getusersnotavailemailphonecount': (_, site) => {
    const units = getUnits(site).map((unit) => toUnitRecord(site, unit))
    const rented = units.filter(({ tenant }) => Number(tenant))
    const countWithout = (records: AnyRecord[], field: string) => String(records.filter((unit) => !unit[field]).length)
    return {
      ...{ not_email: countWithout(units, 'email'), not_phone: countWithout(units, 'phone_no') },
      ...{ not_alt_email: countWithout(rented, 'alt_email'), not_alt_phone_no: countWithout(rented, 'alt_phone_no') },
    }
  },
  'GET main/:society/getUsersOnDashboard': findOccupants,
  'GET main/:society/getDashboardUserDetailsForExport': (call, site) =>
    csvReply(findOccupants(call, site).map((unit) => ({ Unit: unit.flat_no, Name: unit.name, Phone: unit.phone_no }))),
}
