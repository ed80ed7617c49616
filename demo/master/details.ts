// The rows behind each service's figure, taken from the records that the society's own screens show.
import type { Service } from '@/admin/dashboards/master/services'
import type { Complaint } from '@/common/complaints/complaintRecord'
import { sumAmounts } from '@/common/format/money'
import type { SiteId } from '@/common/session/sessionRecord'
import { asText } from '../books/draftBill'
import { duesOf } from '../books/figures'
import { natures } from '../complaints/setUp'
import type { Call, AnyRecord, Site } from '../core/route'
import { escalationOf, staffToday, unfinished } from '../dashboards/serviceFigures'
import { isClosed, raised } from '../home/workOrderFigures'
import { getSocietySite } from '../site'
import { visitorsInside } from '../visitors/visits'

const complaintRow = ({ com_no, flat_no, complaint_type, staff_name, created_at }: Complaint, site: Site) => ({
  number: com_no,
  unit: flat_no,
  category: natures(site).find(({ id }) => id === complaint_type)?.name,
  assigned_to: staff_name,
  created_at,
})

const ROWS: Record<Service, (call: Call, site: Site) => AnyRecord[]> = {
  'open-complaint': (_, site) => unfinished(site).map((one) => complaintRow(one, site)),
  'esc-complaint': (_, site) =>
    unfinished(site)
      .filter(escalationOf)
      .map((one) => ({ ...complaintRow(one, site), level: escalationOf(one) })),
  'staff-attendence': (call, site) =>
    staffToday(call, site).map(({ id, name, isIn }) => ({
      name,
      category: site.users.find((user) => user.id === id)?.designation_name,
      attendance: isIn ? 'PRESENT' : 'ABSENT',
    })),
  'billing-due': (_, site) =>
    duesOf(site).map(({ unit, due }) => ({
      unit: unit.flat_no,
      name: unit.name,
      amount: asText(due),
    })),
  'ppm-notclosed': (call, site) =>
    raised(call, site)
      .filter((wo) => wo.Type === 'PLANNED' && !isClosed(wo))
      .map((wo) => ({
        task: wo.Name,
        asset: site.graph.get('ASSET', wo.asset_uuid)?.Name,
        due_on: wo['Due Date'],
        asset_page: wo.asset_uuid && `${wo.asset_uuid}.html`,
      })),
  visitor: (_, site) =>
    visitorsInside(site).map(({ name, purpose }) => ({
      name,
      purpose,
      whom_to_meet: JSON.stringify([{ unit: 'A-101' }]),
      tower: JSON.stringify(['A']),
    })),
}

export const SERVICES = Object.keys(ROWS) as Service[]

/** As if the caller were signed in to that society. */
export const rowsOf = (service: Service, societyId: SiteId, call: Call, site: Site) =>
  ROWS[service]({ ...call, user: { ...call.user, societyId } }, getSocietySite(site, societyId))

export function figureOf(service: Service, societyId: SiteId, call: Call, site: Site): number {
  const rows = rowsOf(service, societyId, call, site)
  if (service === 'billing-due') return sumAmounts(rows.map(({ amount }) => amount))
  return rows.filter(({ attendance }) => attendance !== 'ABSENT').length
}
