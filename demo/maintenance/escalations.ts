import { success, type Routes } from '../core/route'
import type { Graph, GraphNode } from './graph'
import { bySiteId, addNode, listNodes, deleteNode, updateNode } from './handlers'
import { SUPERVISOR_ID } from './people'
import { LAKEVIEW_UUID } from './sites'

const LEVELS: [name: string, minutes: number, user: number][] = [
  ['Supervisor', 240, SUPERVISOR_ID],
  ['Estate manager', 1440, 1],
  ['Head office', 7200, 20],
]

export function addEscalations(graph: Graph): void {
  const matrix = graph.add('ESCALATION', LAKEVIEW_UUID, {
    Name: 'Critical equipment',
    Description: 'Fire pumps, lifts and the generator.',
    type: 'PM',
    active: true,
    created_by: 1,
    created_at: Date.now() - 200 * 86_400_000,
  })
  for (const pm of graph.findAll('PM').slice(0, 2)) graph.link(pm, matrix)
  graph.add('ESCALATION', LAKEVIEW_UUID, { Name: 'Contract renewals', type: 'AMC', active: false })
  LEVELS.forEach(([Name, minutes, user], n) => {
    const level = { escalation_uuid: matrix.uuid, level: n + 1, Name, delay: String(minutes), user_ids: [user] }
    graph.add('ESCALATION_LEVEL', LAKEVIEW_UUID, level)
  })
}

/** A work order's escalation matrices, each with all levels (`al`) and the levels that are already due (`el`). */
export function getEscalations(wo: GraphNode | undefined, graph: Graph) {
  return graph.getLinked(wo, 'ESCALATION').map((e) => {
    const al = graph.findAll('ESCALATION_LEVEL', { escalation_uuid: e.uuid })
    const createdAt = Date.parse(`${wo!.created_at}Z`) / 1000
    const levelTimes = al.map(({ _ID, Name, delay }) => ({ _ID, Name, at: createdAt + delay * 60 }))
    return { e, al, el: levelTimes.filter(({ at }) => at < Date.now() / 1000) }
  })
}

export const escalationRoutes: Routes = {
  'GET ppm/v3/escalations': listNodes('ESCALATION', bySiteId),
  'POST ppm/v3/escalation': addNode('ESCALATION', 'Escalation added.'),
  'PUT ppm/v3/escalation': updateNode('ESCALATION', 'Escalation updated.'),
  'DELETE ppm/v3/escalation': deleteNode('ESCALATION', 'Escalation deleted.'),
  'GET ppm/v3/escalation/levels': listNodes('ESCALATION_LEVEL', (query) => ({ escalation_uuid: query.uuid })),
  'POST ppm/v3/escalation/level': addNode('ESCALATION_LEVEL', 'Level added.'),
  'PUT ppm/v3/escalation/level': updateNode('ESCALATION_LEVEL', 'Level updated.'),
  'DELETE ppm/v3/escalation/level': deleteNode('ESCALATION_LEVEL', 'Level deleted.'),
  'GET ppm/v3/workorder/escalations': ({ query }, { graph }) =>
    success(getEscalations(graph.findAll('WORKORDER', { _ID: Number(query.wo_id) })[0], graph)),
}
