import { calculateLineAmount, calculateTotals } from '@/purchase/form/amounts'
import { localMidnightToIso } from '@/purchase/records/document'
import type { AnyRecord } from '../core/route'
import { DAY, dayFromToday, nthInCycle, times } from '../core/sampleHelpers'
import type { Graph } from '../maintenance/graph'
import { ADMIN_ID, OTHER_TECHNICIAN_IDS, SUPERVISOR_ID } from '../maintenance/people'
import { LAKEVIEW_UUID } from '../maintenance/sites'
import { addNote, addPurchaseDocument, type DocumentKind } from './documents'

type SampleLine = [item: string, quantity: number, received?: number]

// prettier-ignore
const REQUESTS: [title: string, lines: SampleLine[]][] = [
  ['Pool chemicals', [['Chlorine tablets', 25], ['Alum', 50]]],
  ['Generator service', [['Engine oil 15W-40', 20], ['Oil filter', 2], ['Air filter', 1]]],
  ['Cleaning supplies', [['Floor cleaner', 40], ['Mop refill', 12], ['Garbage bags, large', 30]]],
  ['Safety gear for the night shift', [['Reflective jacket', 6], ['Safety shoes', 4]]],
  ['Taps for the clubhouse', [['Pillar tap', 6], ['Thread seal tape', 10]]],
  ['Breakers for Tower B', [['MCB 16 A', 12], ['RCCB 40 A', 2]]],
  ['Smoke detectors', [['Smoke detector', 8]]],
]

// prettier-ignore
const ORDERS: [title: string, status: string, lines: SampleLine[]][] = [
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

const getIsoTime = (daysFromNow: number) => new Date(Date.now() + daysFromNow * DAY).toISOString()

function createLine(graph: Graph, kind: DocumentKind, [Name, Quantity, Received]: SampleLine, index: number) {
  const item = graph.getByName('ITEM', Name)
  const Price = Number(item['Purchase Price'])
  const tax = kind === 'order' ? graph.get('TAX', item.Tax) : undefined
  return {
    ...{
      item_id: item.uuid,
      Name,
      Quantity,
      Price,
      Tax: tax?.uuid,
      Priority: nthInCycle(['normal', 'high', 'low'], index),
    },
    Amount: calculateLineAmount(Quantity, Price, Number(tax?.Rate ?? 0)),
    ...(Received && { Received, Pending: Quantity - Received }),
  }
}

function addSampleDocument(
  graph: Graph,
  kind: DocumentKind,
  days: number,
  sampleLines: SampleLine[],
  values: AnyRecord,
) {
  const { created_by, Status: to } = values
  const line_items = sampleLines.map((line, index) => createLine(graph, kind, line, index))
  const property = kind === 'order' ? 'Purchase Order' : 'Purchase Request'
  const history = [{ created_at: getIsoTime(days), created_by, type: 'CREATED', property, to: 'CREATED' }]
  const body = {
    ...values,
    Date: dayFromToday(days),
    created_at: getIsoTime(days),
    line_items,
    ...calculateTotals(line_items),
    history,
  }
  const document = addPurchaseDocument(graph, kind, LAKEVIEW_UUID, body)

  const changedAt = getIsoTime(days + 0.1)
  const change = { created_at: changedAt, created_by: ADMIN_ID, type: 'UPDATED', property: 'Status', from: 'NEW', to }
  if (to !== 'NEW') addNote(graph, document, 'HISTORY', { ...change, comment: REMARKS[to] })
  if (sampleLines.length > 2)
    addNote(graph, document, 'COMMENT', {
      created_at: changedAt,
      commented_by: SUPERVISOR_ID,
      Comment: 'Deliver before noon.',
    })
}

export function addPurchases(graph: Graph): void {
  const pickVendor = (n: number) => nthInCycle(graph.findAll('VENDOR'), n).uuid
  times(24, (n) => {
    const [Title, lines] = nthInCycle(REQUESTS, n)
    const days = n * 2 - 47
    const details = {
      Vendor: pickVendor(n),
      'Expected Delivery': localMidnightToIso(dayFromToday(days + 10)),
      'Expected Date': dayFromToday(days + 10),
      'Requested By': nthInCycle(['warehouse', 'facility'], n),
      'Related To': nthInCycle(['inventory-item', 'workorder'], n),
    }
    addSampleDocument(graph, 'request', days, lines, {
      Title,
      Status: n > 20 ? 'NEW' : nthInCycle(['APPROVED', 'REJECTED', 'APPROVED', 'CANCELLED'], n),
      requested_user: nthInCycle(OTHER_TECHNICIAN_IDS, n),
      created_by: nthInCycle([SUPERVISOR_ID, ADMIN_ID, ADMIN_ID], n),
      ...(n % 5 !== 1 && details),
    })
  })
  for (const [n, [Title, Status, lines]] of ORDERS.entries()) {
    const values = {
      Title,
      Status,
      Vendor: pickVendor(n),
      'Expected Date': localMidnightToIso(dayFromToday(n + 2)),
      created_by: SUPERVISOR_ID,
    }
    addSampleDocument(graph, 'order', n - 9, lines, { ...values, requested_user: String(SUPERVISOR_ID) })
  }
}
