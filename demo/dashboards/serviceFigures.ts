// The service dashboard's figures, counted from the help desk, the staff and the tenancies.
import type { Complaint } from '@/common/complaints/complaintRecord'
import { isFinished } from '@/common/complaints/statuses'
import { parseServerTime } from '@/common/format/dates'
import { allStaff } from '../complaints/groundStaff'
import { complaintsOf } from '../complaints/store'
import { success, type Call, type Routes, type Site } from '../core/route'
import { dayFromToday, DAY } from '../core/sample'
import { tenants } from '../units/register'

export const unfinished = (site: Site) => complaintsOf(site).filter(({ status }) => !isFinished(status))

const ageOf = ({ created_at }: Complaint) => Math.floor((Date.now() - Number(parseServerTime(created_at))) / DAY)

/** 0 until it is overdue. */
export const escalationOf = (one: Complaint) => Math.min(3, Math.floor(ageOf(one) / (one.sla || 3)))

/** Every fourth works the other shift. */
export const staffToday = (call: Call, site: Site) =>
  allStaff(call, site).map((one, n) => ({ ...one, isIn: one.on_duty === 'EMPLOYED' && n % 4 !== 3 }))

const countOf = <T>(values: T[], value: T) => String(values.filter((one) => one === value).length)

const BANDS = 5

export const serviceFigureRoutes: Routes = {
  'GET main/complaintaging': (call, site) => {
    const days = Number(call.query.interval)
    const bands = unfinished(site).map((one) => Math.min(BANDS - 1, Math.floor(ageOf(one) / days)))
    return Array.from({ length: BANDS }, (_, band) => ({
      duration: band < BANDS - 1 ? `${band * days}-${(band + 1) * days}` : `${band * days}+`,
      count: countOf(bands, band),
    }))
  },
  'GET main/complaintcountbyescalation': (_, site) => {
    const levels = unfinished(site).map(escalationOf)
    return [1, 2, 3].map((level) => ({ level, count: countOf(levels, level) }))
  },
  'GET main/staffcountbycategory': (call, site) => {
    const ids = allStaff(call, site).map(({ id }) => id)
    const names = site.users.filter(({ id }) => ids.includes(id)).map(({ designation_name }) => designation_name)
    return [...new Set(names)].map((name) => ({ name, count: countOf(names, name) }))
  },
  'GET visitor/v1/society/:society/getvisitAndstaffsummary': (call, site) => {
    const staff = staffToday(call, site)
    const staff_in = staff.filter(({ isIn }) => isIn).length
    return success({ staff_in: String(staff_in), staff_out: staff.length - staff_in, total_staffs: staff.length })
  },
  'GET main/tenantexpirydetail': (_, site) =>
    success([...tenants(site).values()].filter(({ agreement_end }) => agreement_end <= dayFromToday(60))),
}
