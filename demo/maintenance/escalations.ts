import { success, type Routes } from '../core/route'
import type { Graph, GraphNode } from './graph'
import { SUPERVISOR } from './people'
import { LAKEVIEW_UUID } from './sites'

const LEVELS: [name: string, minutes: number, user: number][] = [
  ['Supervisor', 240, SUPERVISOR],
  ['Estate manager', 1440, 1],
  ['Head office', 7200, 20],
]

export function addEscalations(graph: Graph): void {
  const matrix = graph.add('ESCALATION', LAKEVIEW_UUID, { Name: 'Critical equipment', type: 'PM', active: true })
  LEVELS.forEach(([Name, minutes, user], n) => {
    const level = { escalation_uuid: matrix.uuid, level: n + 1, Name, delay: String(minutes), user_ids: [user] }
    graph.add('ESCALATION_LEVEL', LAKEVIEW_UUID, level)
  })
}

/** Each matrix that applies to a work order, with all its levels and those whose time has come. */
export function escalationsOf(wo: GraphNode | undefined, graph: Graph) {
  return graph.linked(wo, 'ESCALATION').map((e) => {
    const al = graph.all('ESCALATION_LEVEL', { escalation_uuid: e.uuid })
    const created = Date.parse(`${wo!.created_at}Z`) / 1000
    const due = al.map(({ _ID, Name, delay }) => ({ _ID, Name, at: created + delay * 60 }))
    return { e, al, el: due.filter(({ at }) => at < Date.now() / 1000) }
  })
}

export const escalationRoutes: Routes = {
  'GET ppm/v3/workorder/escalations': ({ query }, { graph }) =>
    success(escalationsOf(graph.all('WORKORDER', { _ID: Number(query.wo_id) })[0], graph)),
}
