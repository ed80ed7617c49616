import { STOCK_SEQUENCES } from '@/vantix/records/stock'
import { success, type Routes } from '../core/route'
import type { Graph } from './graph'
import { LAKEVIEW_UUID, getSiteUuid } from './sites'

/** Made when it is first asked for. */
function sequenceOf(graph: Graph, site_uuid: string, type: string) {
  const fresh = { type, initial: type.slice(0, 3), size: 4, sequence: 0 }
  return graph.findAll('SEQUENCE', { site_uuid, type })[0] ?? graph.add('SEQUENCE', site_uuid, fresh)
}

/** The number of the next document of a type: "REC-0007". */
export function nextNumber(graph: Graph, site_uuid: string, type: string): string {
  const kept = sequenceOf(graph, site_uuid, type)
  return `${kept.initial}-${String(++kept.sequence).padStart(kept.size, '0')}`
}

export const sequenceRoutes: Routes = {
  'GET ppm/site/:site/sequenceconfiguration': ({ params }, { graph }) => {
    for (const type of Object.keys(STOCK_SEQUENCES)) sequenceOf(graph, LAKEVIEW_UUID, type)
    const kept = graph.findAll('SEQUENCE', { site_uuid: getSiteUuid(params.site) })
    const site_id = Number(params.site)
    return success(kept.map(({ type, initial, size, sequence }) => ({ site_id, type, initial, size, sequence })))
  },
  'PUT ppm/site/:site/createsequence': ({ params, body }, { graph }) =>
    success(graph.update(sequenceOf(graph, getSiteUuid(params.site)!, body.type), body)),
  'POST ppm/site/:site/sequenceconfiguration': ({ params, body }, { graph }) =>
    success(
      graph.update(sequenceOf(graph, getSiteUuid(params.site)!, body.type), body),
      'The sequence has been updated.',
    ),
}
