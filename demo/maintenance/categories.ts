import type { Routes } from '../core/route'
import type { Graph } from './graph'
import { bySiteId, bySiteUuid, addNode, listNodes, updateNode } from './handlers'
import { LAKEVIEW_UUID } from './sites'

const CATEGORY_NAMES = {
  CATEGORY: ['Pumps', 'Power', 'Lifts', 'Fire Safety', 'Water Treatment', 'Air Conditioning', 'Security'],
  PPM_CATEGORY: ['Electrical', 'Plumbing', 'Mechanical', 'Safety'],
  COMPLIANCE_CATEGORY: ['Fire', 'Lifts', 'Environment'],
  CONTRACT_CATEGORY: ['Comprehensive', 'Labour only'],
}

const REMARKS: Record<string, string> = {
  Pumps: 'Water, fire and sewage pumps',
  Power: 'Generators, panels and batteries',
  Safety: 'Alarms, extinguishers and cameras',
  Comprehensive: 'Labour and spare parts',
}

export function addCategories(graph: Graph): void {
  for (const [label, names] of Object.entries(CATEGORY_NAMES)) {
    for (const Name of names) graph.add(label, LAKEVIEW_UUID, { Name, Remark: REMARKS[Name] })
  }
}

const createWriteRoutes = (path: string, label: string): Routes => ({
  [`POST ppm/v3/${path}`]: addNode(label, 'Category added.'),
  [`PUT ppm/v3/${path}`]: updateNode(label, 'Category updated.'),
})

export const categoryRoutes: Routes = {
  ...createWriteRoutes('category', 'CATEGORY'),
  ...createWriteRoutes('category/ppm', 'PPM_CATEGORY'),
  ...createWriteRoutes('category/compliance', 'COMPLIANCE_CATEGORY'),
  ...createWriteRoutes('category/contract', 'CONTRACT_CATEGORY'),
  'GET ppm/v3/category': listNodes('CATEGORY', bySiteUuid),
  'GET ppm/v3/category/society/all': listNodes('CATEGORY', ({ society_id }) => bySiteId({ site_id: society_id! })),
  'GET ppm/v3/category/ppm': listNodes('PPM_CATEGORY', (query) => (query.site_id ? bySiteId : bySiteUuid)(query)),
  'GET ppm/v3/category/compliance': listNodes('COMPLIANCE_CATEGORY', bySiteUuid),
  'GET ppm/v3/category/contract': listNodes('CONTRACT_CATEGORY', bySiteId),
}
