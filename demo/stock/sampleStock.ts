import { getCountTotals, createPricedLine, getPricedTotals } from '@/stock/lines/amounts'
import type { StockItem } from '@/stock/records/item'
import { STOCK_SEQUENCES } from '@/vantix/records/stock'
import { LAKEVIEW } from '../accounts/people'
import type { AnyRecord } from '../core/route'
import { DAY, dayFromToday, nthInCycle, timestamp, times } from '../core/sample'
import type { Graph, GraphNode } from '../maintenance/graph'
import { OTHER_TECHNICIANS, SUPERVISOR } from '../maintenance/people'
import { LAKEVIEW_UUID } from '../maintenance/sites'
import { CATALOGUE } from './catalogue'
import { addMovement, linesOf, type Movement } from './ledger'

/** The last is the one that a first visit opens. */
const WAREHOUSES = [
  { Name: 'Clubhouse store', Address: 'Behind the pool', Description: 'Cleaning and pool supplies' },
  { Name: 'Plant room', Address: 'Tower B, level -2' },
  { Name: 'Main store', Address: 'Basement', Description: 'Deliveries arrive here' },
]

const REASONS = ['Stock count', 'Damaged', 'Expired', 'Not used', 'Needed elsewhere']

export function addStock(graph: Graph): void {
  const add = (label: string, values: AnyRecord) => graph.add(label, LAKEVIEW_UUID, values)
  for (const warehouse of WAREHOUSES) add('WAREHOUSE', { ...warehouse, Active: true, site_id: LAKEVIEW_UUID })
  for (const [type, initial] of Object.entries(STOCK_SEQUENCES))
    add('SEQUENCE', { type, initial, size: 4, sequence: 0, site_id: LAKEVIEW })
  for (const Rate of [18, '12', 5]) add('TAX', { Rate })
  for (const Unit of ['Nos', 'Metre', 'Litre', 'Kg', 'Packet', 'Pair']) add('UNIT', { Unit })
  for (const Reason of REASONS) add('REASON', { Reason })

  let n = 0
  for (const [Name, items] of Object.entries(CATALOGUE)) {
    const category = add('ITEM_CATEGORY', { Name })
    for (const sample of items) addItem(graph, category, sample, n++)
  }
  addMovements(graph)
}

function addItem(
  graph: Graph,
  category: GraphNode,
  [Name, price, Unit = 'Nos']: (typeof CATALOGUE)[string][number],
  n: number,
) {
  const details = {
    Tax: nthInCycle(graph.findAll('TAX'), Math.floor(n / 2)).uuid,
    'HSN Code': 8400 + n * 7,
    'Location/Bin': `Rack ${(n % 6) + 1}`,
    'Bar Code': `0890${String(1000 + n * 37)}`,
    'Sales Price': Math.ceil(price * 1.1),
  }
  const { uuid: item_uuid } = graph.add('ITEM', LAKEVIEW_UUID, {
    Name,
    Category: category.uuid,
    Unit: graph.findAll('UNIT', { Unit })[0]!.uuid,
    'Purchase Price': n % 5 === 4 ? String(price) : price,
    ...(n % 9 !== 8 && details),
    created_by: SUPERVISOR,
    created_at: timestamp(-120 * DAY),
  })
  const [clubhouse, plant, main] = graph.findAll('WAREHOUSE').map(({ uuid }) => uuid)
  // Some are out of stock, some below their minimum and some above their maximum. Only every fourth has moved.
  const initial = {
    [main!]: n % 4 ? nthInCycle([35, 3, 48, 0, 22, 140, 60], n) : 40,
    [plant!]: n % 3 ? 0 : 12,
    [clubhouse!]: n % 5 ? 0 : 15,
  }
  for (const [warehouse, held] of Object.entries(initial)) {
    const levels = { 'Min Stock': 5, 'Reorder Level': 10, 'Max Stock': 100 }
    graph.add('STOCK', LAKEVIEW_UUID, { item_uuid, warehouse, 'Initial Stock': held, 'Initial Cost': price, ...levels })
  }
  if (Unit !== 'Litre' && Unit !== 'Kg') return
  const batch = { 'Manufacturer Batch': `B-${2400 + n}`, 'Manufactured Date': dayFromToday(-200), 'Purchase Date': dayFromToday(-120) }
  graph.add('BATCH', LAKEVIEW_UUID, { item_uuid, warehouse: main, ...batch, 'Expiry Date': dayFromToday(n * 9 - 40) })
}

function addMovements(graph: Graph): void {
  const moving = graph.findAll('ITEM').filter((_, n) => n % 4 === 0)
  const warehouse_id = graph.getByName('WAREHOUSE', 'Main store').uuid
  const reason = (Reason: string) => graph.findAll('REASON', { Reason })[0]!.uuid
  const rateOf = (tax: string | 0) => Number(graph.get('TAX', String(tax))?.Rate ?? 0)

  const priced = (n: number, Quantity: number, price: 'Purchase Price' | 'Sales Price') => {
    const entries = times((n % 3) + 1, (at) => nthInCycle(moving, n + at * 7)).map((item) => ({
      item,
      tax: [graph.get('TAX', item.Tax) ?? []].flat(),
    }))
    const lines = entries.map((item) =>
      createPricedLine({ item: item as unknown as StockItem, Quantity }, price, rateOf),
    )
    return {
      warehouse_id,
      line_items: lines.map((line) => ({ ...line, item_id: line.item_uuid })),
      ...getPricedTotals(lines),
    }
  }
  const counted = (uuid: string, Name: string, own: AnyRecord) => {
    const line_items = [{ item_id: uuid, item_uuid: uuid, Name, Quantity: 1, ...own }]
    return { line_items, ...getCountTotals(line_items) }
  }

  times(24, (n) => {
    const when = { Date: dayFromToday(n * 2 - 47), created_at: timestamp((n * 2 - 47) * DAY), created_by: SUPERVISOR }
    const book = (kind: Movement, body: AnyRecord) => addMovement(graph, kind, LAKEVIEW_UUID, { ...when, ...body })
    const { uuid, Name, 'Purchase Price': price } = nthInCycle(moving, n)

    book('RECEIVE', {
      ...priced(n, 10, 'Purchase Price'),
      Vendor: n % 6 ? nthInCycle(graph.findAll('VENDOR'), n).uuid : undefined,
    })
    const issue = book('ISSUE', {
      ...priced(n, 4, 'Sales Price'),
      user_id: n % 5 ? nthInCycle(OTHER_TECHNICIANS, n) : undefined,
    })
    if (n % 4 === 0) {
      const Amount = graph.update(linesOf(graph, issue)[0]!, { Return: 1 }).Amount / 4
      const lines = counted(uuid, Name, { Returnable: 4, Amount })
      book('RETURN', { ...lines, warehouse_id, Issue: issue.uuid, Reason: reason('Not used'), 'Total Amount': Amount })
    } else if (n % 4 === 1) {
      const [type, why] = n % 8 === 1 ? ['reduce', 'Damaged'] : ['add', 'Stock count']
      const lines = counted(uuid, Name, { Value: Number(price) })
      book('ADJUST', { ...lines, warehouse_id, type, Reason: reason(why), 'Total Value': Number(price) })
    } else if (n % 4 === 2) {
      const destination = graph.getByName('WAREHOUSE', 'Plant room').uuid
      book('TRANSFER', {
        ...counted(uuid, Name, { Quantity: 3 }),
        source: warehouse_id,
        destination,
        Reason: reason('Needed elsewhere'),
      })
    }
  })
}
