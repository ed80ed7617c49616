import { success, type Call, type Handler, type AnyRecord, type Routes } from '../core/route'
import { photoAddress } from '../files/routes'
import { CHECKLISTS, documentOf, inGroup, type Step } from './checklists'
import { sampleForms } from './forms'
import type { Graph, GraphNode } from './graph'
import { RECORD_GONE } from './handlers'
import { SUPERVISOR } from './people'
import { LAKEVIEW_UUID } from './sites'

const OWNERS: Record<string, string> = { WO: 'WORKORDER', PM: 'PM', CL: 'CHECKLIST' }

function trackedIn(field: string): AnyRecord {
  const { id, name, col_name, type } = sampleForms().fields.find(({ name }) => name === field)!
  return { data: { fld: { id, name, col_name, type } } }
}

/** By the name of a job: for its PM, and for every work order of that name. */
const JOBS: Record<string, Step[]> = {
  'Weekly check of the fire pump': inGroup(
    'Checklist',
    ['Run the pump for ten minutes', 'checkbox', '1'],
    ['Delivery pressure (bar)', 'number', 7.2],
    ['Photo of the pressure gauge', 'file', photoAddress('Pressure gauge')],
  ),
  'Service the lift of tower A': [
    ...CHECKLISTS['Electrical isolation'],
    ...inGroup(
      'Car and doors',
      ['Clean the door tracks', 'checkbox', '1'],
      ['State of the ropes', 'dropdown', 'Good', { options: ['Good', 'Worn', 'To be replaced'] }],
      ['Service report of the contractor', 'document', documentOf('Lift-service-report')],
    ),
  ],
  'Test run of the generator': [
    ...inGroup(
      'Before the run',
      ['Oil and coolant are between the marks', 'checkbox', '1', { image: photoAddress('Dipstick marks') }],
      ['Fuel in the day tank', 'dropdown', 'Three quarters', { options: ['Full', 'Three quarters', 'Half', 'Low'] }],
    ),
    ...inGroup(
      'On load',
      ['Hour meter', 'number', 1284, trackedIn('Run Hours')],
      ['Smoke, noise or leaks that you noticed', 'text', 'Light smoke at the start, then clear.'],
      ['Photo of the control panel', 'file', photoAddress('Control panel')],
      ['Signed test sheet', 'document', documentOf('Test-sheet'), { file: documentOf('Blank-test-sheet') }],
    ),
  ],
  'Daily round of the treatment plant': inGroup(
    'Checklist',
    ['Clear the bar screen', 'checkbox', '1'],
    ['pH of the treated water', 'number', 7.1],
    ['Look of the treated water', 'dropdown', 'Clear', { options: ['Clear', 'Cloudy', 'Foaming'] }],
  ),
  'Backwash the pool filter': inGroup(
    'Checklist',
    ['Backwash until the sight glass runs clear', 'checkbox', '1'],
    ['Filter pressure afterwards (bar)', 'number', 0.8],
  ),
  'Test the fire alarm': inGroup(
    'Checklist',
    ['Tell the residents and the gate', 'checkbox', '1'],
    ['Call point that was tested', 'text', 'Tower B, floor 4'],
    ['Photo of the panel after the reset', 'file', photoAddress('Alarm panel')],
  ),
  'Change the belt of the air blower': [...CHECKLISTS['Electrical isolation'], ...CHECKLISTS['Leaving the site']],
  'Fire pump does not start by itself': CHECKLISTS['Pump inspection'],
  'Change the engine oil': [
    ...inGroup(
      'Oil change',
      ['Drain the oil while it is warm', 'checkbox', '1'],
      ['Oil filled (litres)', 'number', 18],
      ['Grade of the oil', 'dropdown', '15W-40', { options: ['15W-40', '10W-30'] }],
      ['Part number of the new filter', 'text', 'LF-3349'],
      ['Receipt for the waste oil', 'document', documentOf('Waste-oil-receipt')],
    ),
    ...CHECKLISTS['Leaving the site'],
  ],
}

/** The share of a work order's steps that are answered. */
const ANSWERED: Record<string, number> = { COMPLETED: 1, STARTED: 0.5, HOLD: 0.5 }

export function addInstruction(graph: Graph, owner: GraphNode, values: AnyRecord): GraphNode {
  const instruction = graph.add('INSTRUCTION', owner.site_uuid, { ...values, ref_uuid: owner.uuid })
  return Object.assign(instruction, { id: instruction._ID })
}

function addSteps(graph: Graph, owner: GraphNode, ref_type: string, steps: Step[] = []): void {
  const answered = steps.length * (ANSWERED[owner.Status] ?? 0)
  for (const [n, [title, type, answer, more]] of steps.entries()) {
    const own = { title, type, order: n + 1, result: n < answered ? answer : '', ...structuredClone(more) }
    addInstruction(graph, owner, { ...own, ref_type, created_by: SUPERVISOR, created_at: owner.created_at })
  }
}

export function addInstructions(graph: Graph): void {
  for (const [Name, steps] of Object.entries(CHECKLISTS)) {
    addSteps(graph, graph.add('CHECKLIST', LAKEVIEW_UUID, { Name, created_by: SUPERVISOR }), 'CL', steps)
  }
  for (const pm of graph.findAll('PM')) addSteps(graph, pm, 'PM', JOBS[pm.Name])
  for (const wo of graph.findAll('WORKORDER')) addSteps(graph, wo, 'WO', JOBS[wo.Name])
}

/** Unlike other nodes, an instruction is named by its `id`. */
const change =
  (act: (instruction: GraphNode, body: Call['body'], graph: Graph) => unknown, message: string): Handler =>
  ({ body }, { graph }) => {
    const [instruction] = graph.findAll('INSTRUCTION', { id: body.id })
    return instruction ? success(act(instruction, body, graph), message) : RECORD_GONE
  }

export const instructionRoutes: Routes = {
  'GET ppm/v3/insts': ({ query: { ref_uuid, ref_type } }, { graph }) =>
    success(graph.findAll('INSTRUCTION', { ref_uuid, ref_type })),
  'POST ppm/v3/inst': ({ body }, { graph }) => {
    const owner = graph.get(OWNERS[body.ref_type] ?? '', body.ref_uuid)
    return owner ? success(addInstruction(graph, owner, body), 'Instruction added.') : RECORD_GONE
  },
  'PUT ppm/v3/inst': change((instruction, body, graph) => graph.update(instruction, body), 'Instruction updated.'),
  'DELETE ppm/v3/inst': change((instruction, _, graph) => graph.remove(instruction), 'Instruction deleted.'),
}
