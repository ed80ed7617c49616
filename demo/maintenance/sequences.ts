import { STOCK_NUMBER_PREFIXES } from '@/vantix/records/stock'
import { success, type Routes } from '../core/route'
import type { Graph } from './graph'
import { LAKEVIEW_UUID, getSiteUuid } from './sites'

/** Creates the sequence when it is first needed. */
function getOrAddSequence(graph: Graph, site_uuid: string, type: string) {
  const defaults = { type, initial: type.slice(0, 3), size: 4, sequence: 0 }
  return graph.findAll('SEQUENCE', { site_uuid, type })[0] ?? graph.add('SEQUENCE', site_uuid, defaults)
}

/** Returns the number for the next document of a type, such as "REC-0007". */
export function takeNextNumber(graph: Graph, site_uuid: string, type: string): string {
  const counter = getOrAddSequence(graph, site_uuid, type)
  return `${counter.initial}-${String(++counter.sequence).padStart(counter.size, '0')}`
}

export const sequenceRoutes: Routes = {
  'GET ppm/site/:site/sequenceconfiguration': ({ params }, { graph }) => {
    for (const type of Object.keys(STOCK_NUMBER_PREFIXES)) getOrAddSequence(graph, LAKEVIEW_UUID, type)
    const counters = graph.findAll('SEQUENCE', { site_uuid: getSiteUuid(params.site) })
    const site_id = Number(params.site)
    return success(counters.map(({ type, initial, size, sequence }) => ({ site_id, type, initial, size, sequence })))
  },
  'PUT ppm/site/:site/createsequence': ({ params, body }, { graph }) =>
    success(graph.update(getOrAddSequence(graph, getSiteUuid(params.site)!, body.type), body)),
  'POST ppm/site/:site/sequenceconfiguration': ({ params, body }, { graph }) =>
    success(
      graph.update(getOrAddSequence(graph, getSiteUuid(params.site)!, body.type), body),
      'The sequence has been updated.',
    ),
}
