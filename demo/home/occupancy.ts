import { unitsOf } from '../books/plans'
import { applyFilters, type Filter } from '../core/collection'
import { csvReply, type Call, type AnyRecord, type Routes, type Site } from '../core/route'
import { unitRecord } from '../units/register'

const has =
  (test: (unit: AnyRecord) => unknown): Filter<AnyRecord> =>
  (unit, asked) =>
    Boolean(test(unit)) === (asked === '1')

const FILTERS = {
  tenant: has((unit) => Number(unit.tenant)),
  isVacant: has((unit) => Number(unit.is_vacant)),
  email: has((unit) => !unit.email),
  phone: has((unit) => !unit.phone_no),
  tenantEmail: has((unit) => !unit.alt_email),
  tenantPhone: has((unit) => !unit.alt_phone_no),
  lastLoggedin: has((unit) => unit.id % 9 === 0),
}

function occupants(call: Call, site: Site) {
  const units = unitsOf(site).map((unit) => unitRecord(site, unit))
  return applyFilters(units, FILTERS, call, site)
}

export const occupancyRoutes: Routes = {
  'GET main/getusersnotavailemailphonecount': (_, site) => {
    const units = unitsOf(site).map((unit) => unitRecord(site, unit))
    const rented = units.filter(({ tenant }) => Number(tenant))
    const lacking = (some: AnyRecord[], field: string) => String(some.filter((unit) => !unit[field]).length)
    return {
      ...{ not_email: lacking(units, 'email'), not_phone: lacking(units, 'phone_no') },
      ...{ not_alt_email: lacking(rented, 'alt_email'), not_alt_phone_no: lacking(rented, 'alt_phone_no') },
    }
  },
  'GET main/:society/getUsersOnDashboard': occupants,
  'GET main/:society/getDashboardUserDetailsForExport': (call, site) =>
    csvReply(occupants(call, site).map((unit) => ({ Unit: unit.flat_no, Name: unit.name, Phone: unit.phone_no }))),
}
