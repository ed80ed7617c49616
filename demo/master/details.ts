// The rows that each figure of the master dashboard counts. They come from the same records as the society's own
// screens.
import type { Service } from '@/admin/dashboards/master/services'
import type { Complaint } from '@/common/complaints/complaintRecord'
import { sumAmounts } from '@/common/format/money'
import type { SiteId } from '@/common/session/sessionRecord'
import { toAmountText } from '../books/calculateBill'
import { getUnitsWithDues } from '../books/figures'
import { natures } from '../complaints/setUp'
import type { Call, AnyRecord, Site } from '../core/route'
import { getEscalationLevel, getStaffToday, getUnfinishedComplaints } from '../dashboards/serviceFigures'
import { isClosed, findOrdersRaised } from '../home/workOrderFigures'
import { getSocietySite } from '../site'
import { visitorsInside } from '../visitors/visits'

const toComplaintRow = ({ com_no, flat_no, complaint_type, staff_name, created_at }: Complaint, site: Site) => ({
  number: com_no,
  unit: flat_no,
  category: natures(site).find(({ id }) => id === complaint_type)?.name,
  assigned_to: staff_name,
  created_at,
})

const ROW_GETTERS: Record<Service, (call: Call, site: Site) => AnyRecord[]> = {
  'open-complaint': (_, site) => getUnfinishedComplaints(site).map((complaint) => toComplaintRow(complaint, site)),
  'esc-complaint': (_, site) =>
    getUnfinishedComplaints(site)
      .filter(getEscalationLevel)
      .map((complaint) => ({ ...toComplaintRow(complaint, site), level: getEscalationLevel(complaint) })),
  'staff-attendence': (call, site) =>
    getStaffToday(call, site).map(({ id, name, isPresent }) => ({
      name,
      category: site.users.find((user) => user.id === id)?.designation_name,
      attendance: isPresent ? 'PRESENT' : 'ABSENT',
    })),
  'billing-due': (_, site) =>
    getUnitsWithDues(site).map(({ unit, due }) => ({
      unit: unit.flat_no,
      name: unit.name,
      amount: toAmountText(due),
    })),
  'ppm-notclosed': (call, site) =>
    findOrdersRaised(call, site)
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

export const SERVICES = Object.keys(ROW_GETTERS) as Service[]

/** Returns the rows that the caller would get as a user of that society. */
export const getServiceRows = (service: Service, societyId: SiteId, call: Call, site: Site) =>
  ROW_GETTERS[service]({ ...call, user: { ...call.user, societyId } }, getSocietySite(site, societyId))

export function getServiceFigure(service: Service, societyId: SiteId, call: Call, site: Site): number {
  const rows = getServiceRows(service, societyId, call, site)
  if (service === 'billing-due') return sumAmounts(rows.map(({ amount }) => amount))
  return rows.filter(({ attendance }) => attendance !== 'ABSENT').length
}
