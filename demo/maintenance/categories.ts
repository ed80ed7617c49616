import type { Routes } from '../core/route'
import type { Graph } from './graph'
import { bySiteId, bySiteUuid, list } from './handlers'
import { LAKEVIEW_UUID } from './sites'

const NAMES = {
  CATEGORY: ['Pumps', 'Power', 'Lifts', 'Fire Safety', 'Water Treatment', 'Air Conditioning', 'Security'],
  PPM_CATEGORY: ['Electrical', 'Plumbing', 'Mechanical', 'Safety'],
  COMPLIANCE_CATEGORY: ['Fire', 'Lifts', 'Environment'],
  CONTRACT_CATEGORY: ['Comprehensive', 'Labour only'],
}

export function addCategories(graph: Graph): void {
  for (const [label, names] of Object.entries(NAMES)) {
    for (const Name of names) graph.add(label, LAKEVIEW_UUID, { Name })
  }
}

export const categoryRoutes: Routes = {
  'GET ppm/v3/category': list('CATEGORY', bySiteUuid),
  'GET ppm/v3/category/society/all': list('CATEGORY', ({ society_id }) => bySiteId({ site_id: society_id! })),
  'GET ppm/v3/category/ppm': list('PPM_CATEGORY', bySiteUuid),
  'GET ppm/v3/category/compliance': list('COMPLIANCE_CATEGORY', bySiteUuid),
  'GET ppm/v3/category/contract': list('CONTRACT_CATEGORY', bySiteId),
}
