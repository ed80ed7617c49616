import { success, type Routes } from '../core/route'
import type { Graph } from './graph'
import { siteUuidOf } from './sites'

/** Made when it is first asked for. */
function sequenceOf(graph: Graph, site_uuid: string, type: string) {
  const fresh = { type, initial: type.slice(0, 3), size: 4, sequence: 0 }
  return graph.all('SEQUENCE', { site_uuid, type })[0] ?? graph.add('SEQUENCE', site_uuid, fresh)
}

/** The number of the next document of a type: "REC-0007". */
export function nextNumber(graph: Graph, site_uuid: string, type: string): string {
  const kept = sequenceOf(graph, site_uuid, type)
  return `${kept.initial}-${String(++kept.sequence).padStart(kept.size, '0')}`
}

export const sequenceRoutes: Routes = {
  'PUT ppm/site/:site/createsequence': ({ params, body }, { graph }) =>
    success(graph.update(sequenceOf(graph, siteUuidOf(params.site)!, body.type), body)),
  'POST ppm/site/:site/sequenceconfiguration': ({ params, body }, { graph }) =>
    success(
      graph.update(sequenceOf(graph, siteUuidOf(params.site)!, body.type), body),
      'The sequence has been updated.',
    ),
}
