import { lineAmount, totalsOf } from '@/purchase/form/amounts'
import { toUtcMidnight } from '@/purchase/records/document'
import type { AnyRecord } from '../core/route'
import { DAY, dayFromToday, nthInCycle, times } from '../core/sample'
import type { Graph } from '../maintenance/graph'
import { ADMIN, OTHER_TECHNICIANS, SUPERVISOR } from '../maintenance/people'
import { LAKEVIEW_UUID } from '../maintenance/sites'
import { addNote, addPurchase, type Kind } from './documents'

type Wanted = [item: string, quantity: number, received?: number]

// prettier-ignore
const NEEDS: [title: string, lines: Wanted[]][] = [
  ['Pool chemicals', [['Chlorine tablets', 25], ['Alum', 50]]],
  ['Generator service', [['Engine oil 15W-40', 20], ['Oil filter', 2], ['Air filter', 1]]],
  ['Cleaning supplies', [['Floor cleaner', 40], ['Mop refill', 12], ['Garbage bags, large', 30]]],
  ['Safety gear for the night shift', [['Reflective jacket', 6], ['Safety shoes', 4]]],
  ['Taps for the clubhouse', [['Pillar tap', 6], ['Thread seal tape', 10]]],
  ['Breakers for Tower B', [['MCB 16 A', 12], ['RCCB 40 A', 2]]],
  ['Smoke detectors', [['Smoke detector', 8]]],
]

// prettier-ignore
const ORDERS: [title: string, status: string, lines: Wanted[]][] = [
  ['Lighting for the car park', 'RELEASED', [['LED tube 20 W', 10, 4], ['LED bulb 9 W', 50], ['Insulation tape', 20]]],
  ['Pump overhaul', 'RELEASED', [['Bearing 6204', 4], ['Mechanical seal 25 mm', 2]]],
  ['Cones for the visitor bays', 'CANCELLED', [['Traffic cone', 12]]],
  ['Softener salt', 'NEW', [['Softener salt', 200]]],
]

const REMARKS: Record<string, string> = {
  APPROVED: 'Within this month’s budget.',
  REJECTED: 'The plant room still has enough.',
  CANCELLED: 'No longer needed.',
}

const moment = (daysFromNow: number) => new Date(Date.now() + daysFromNow * DAY).toISOString()

function lineOf(graph: Graph, kind: Kind, [Name, Quantity, Received]: Wanted, at: number) {
  const item = graph.getByName('ITEM', Name)
  const Price = Number(item['Purchase Price'])
  const tax = kind === 'order' ? graph.get('TAX', item.Tax) : undefined
  return {
    ...{ item_id: item.uuid, Name, Quantity, Price, Tax: tax?.uuid, Priority: nthInCycle(['normal', 'high', 'low'], at) },
    Amount: lineAmount(Quantity, Price, Number(tax?.Rate ?? 0)),
    ...(Received && { Received, Pending: Quantity - Received }),
  }
}

function addSample(graph: Graph, kind: Kind, days: number, wanted: Wanted[], values: AnyRecord) {
  const { created_by, Status: to } = values
  const line_items = wanted.map((line, at) => lineOf(graph, kind, line, at))
  const property = kind === 'order' ? 'Purchase Order' : 'Purchase Request'
  const history = [{ created_at: moment(days), created_by, type: 'CREATED', property, to: 'CREATED' }]
  const body = { ...values, Date: dayFromToday(days), created_at: moment(days), line_items, ...totalsOf(line_items), history }
  const head = addPurchase(graph, kind, LAKEVIEW_UUID, body)

  const later = moment(days + 0.1)
  const change = { created_at: later, created_by: ADMIN, type: 'UPDATED', property: 'Status', from: 'NEW', to }
  if (to !== 'NEW') addNote(graph, head, 'HISTORY', { ...change, comment: REMARKS[to] })
  if (wanted.length > 2)
    addNote(graph, head, 'COMMENT', { created_at: later, commented_by: SUPERVISOR, Comment: 'Deliver before noon.' })
}

export function addPurchases(graph: Graph): void {
  const vendor = (n: number) => nthInCycle(graph.findAll('VENDOR'), n).uuid
  times(24, (n) => {
    const [Title, lines] = nthInCycle(NEEDS, n)
    const days = n * 2 - 47
    const details = {
      Vendor: vendor(n),
      'Expected Delivery': toUtcMidnight(dayFromToday(days + 10)),
      'Expected Date': dayFromToday(days + 10),
      'Requested By': nthInCycle(['warehouse', 'facility'], n),
      'Related To': nthInCycle(['inventory-item', 'workorder'], n),
    }
    addSample(graph, 'request', days, lines, {
      Title,
      Status: n > 20 ? 'NEW' : nthInCycle(['APPROVED', 'REJECTED', 'APPROVED', 'CANCELLED'], n),
      requested_user: nthInCycle(OTHER_TECHNICIANS, n),
      created_by: nthInCycle([SUPERVISOR, ADMIN, ADMIN], n),
      ...(n % 5 !== 1 && details),
    })
  })
  for (const [n, [Title, Status, lines]] of ORDERS.entries()) {
    const values = {
      Title,
      Status,
      Vendor: vendor(n),
      'Expected Date': toUtcMidnight(dayFromToday(n + 2)),
      created_by: SUPERVISOR,
    }
    addSample(graph, 'order', n - 9, lines, { ...values, requested_user: String(SUPERVISOR) })
  }
}
