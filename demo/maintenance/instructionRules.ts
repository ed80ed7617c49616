import { success, type Handler, type AnyRecord, type Routes } from '../core/route'
import type { Graph } from './graph'
import { bySiteId, RECORD_GONE, listNodes } from './handlers'
import { LAKEVIEW_UUID } from './sites'

const SAMPLE_RULES: [instruction: string, rule: AnyRecord][] = [
  [
    'Motor current (A)',
    {
      name: 'Rated current',
      type: 'number',
      condition: 'between',
      compare: '8,14',
      description: 'From the name plate.',
    },
  ],
  ['Delivery pressure (bar)', { name: 'Least pressure', type: 'number', condition: '>=', compare: '6.5' }],
  ['Prove the circuit dead', { name: 'Must be ticked', type: 'checkbox', condition: 'checked' }],
]

function addRule(graph: Graph, site_uuid: string, values: AnyRecord) {
  const rule = graph.add('RULE', site_uuid, values)
  return Object.assign(rule, { id: rule._ID })
}

export function addRules(graph: Graph): void {
  for (const [title, values] of SAMPLE_RULES) {
    const rule = addRule(graph, LAKEVIEW_UUID, values)
    for (const instruction of graph.findAll('INSTRUCTION', { title })) graph.link(instruction, rule)
  }
}

const findNodeById = (graph: Graph, label: string, id: unknown) => graph.findAll(label, { id: Number(id) })[0]

const changeRuleLink =
  (action: 'link' | 'unlink', message: string): Handler =>
  ({ body }, { graph }) => {
    const [instruction, rule] = [
      findNodeById(graph, 'INSTRUCTION', body.instruction_id),
      findNodeById(graph, 'RULE', body.id),
    ]
    return instruction && rule ? success(graph[action](instruction, rule), message) : RECORD_GONE
  }

export const instructionRuleRoutes: Routes = {
  'GET ppm/v3/irules': listNodes('RULE', (query) => ({ ...bySiteId(query), type: query.type })),
  'GET ppm/v3/instruction/irules': ({ query }, { graph }) =>
    success([{ rules: graph.getLinked(findNodeById(graph, 'INSTRUCTION', query.id), 'RULE') }]),
  'POST ppm/v3/irule': ({ body }, { graph }) => {
    const instruction = findNodeById(graph, 'INSTRUCTION', body.instruction_id)
    const rule = addRule(graph, body.site_uuid, body)
    if (instruction) graph.link(instruction, rule)
    return success(rule, 'Rule added.')
  },
  'PUT ppm/v3/irule': ({ body }, { graph }) => {
    const rule = findNodeById(graph, 'RULE', body.id)
    return rule ? success(graph.update(rule, body), 'Rule updated.') : RECORD_GONE
  },
  'POST ppm/v3/instruction/irule/associate': changeRuleLink('link', 'Rule linked.'),
  'POST ppm/v3/instruction/irule/dissociate': changeRuleLink('unlink', 'Rule unlinked.'),
}
