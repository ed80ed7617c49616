/*
 * Fills the graph of the Lakeview site with sample stock. It adds the lookup nodes first
 * (warehouses, number sequences, taxes, units, reasons), then the catalogue's items with their
 * stock levels and batches, and last the movements that refer to them. The later steps find the
 * earlier nodes by name, by field or by position in `findAll`, so the order of the steps matters.
 * A running number replaces chance: it decides prices, gaps and quantities, so the same item gets
 * the same values in each run, while dates move with today.
 */
import { calculateQuantityTotals, createPricedLine, calculatePricedTotals } from '@/stock/lines/amounts'
import type { StockItem } from '@/stock/records/item'
import { STOCK_NUMBER_PREFIXES } from '@/vantix/records/stock'
import { LAKEVIEW } from '../accounts/people'
import type { AnyRecord } from '../core/route'
import { DAY, dayFromToday, nthInCycle, timestamp, times } from '../core/sampleHelpers'
import type { Graph, GraphNode } from '../maintenance/graph'
import { OTHER_TECHNICIAN_IDS, SUPERVISOR_ID } from '../maintenance/people'
import { LAKEVIEW_UUID } from '../maintenance/sites'
import { CATALOGUE } from './sampleItems'
import { addMovement, getLines, type MovementKind } from './ledger'

/** The app shows the last warehouse when a person opens it for the first time. */
const WAREHOUSES = [
  { Name: 'Clubhouse store', Address: 'Behind the pool', Description: 'Cleaning and pool supplies' },
  { Name: 'Plant room', Address: 'Tower B, level -2' },
  { Name: 'Main store', Address: 'Basement', Description: 'Deliveries arrive here' },
]

/**
 * `addMovements` looks four of these up by their exact text and expects a match, so renaming one
 * here means renaming it there too.
 */
const REASONS = ['Stock count', 'Damaged', 'Expired', 'Not used', 'Needed elsewhere']

/**
 * Vendors are not added here, yet the receipts pick from the graph's VENDOR nodes, so these must
 * exist before this runs.
 */
export function addStock(graph: Graph): void {
  const addLakeviewNode = (label: string, values: AnyRecord) => graph.add(label, LAKEVIEW_UUID, values)
  // `addItem` takes the three warehouses by position, so their order in WAREHOUSES decides which
  // one gets which quantity.
  for (const warehouse of WAREHOUSES)
    addLakeviewNode('WAREHOUSE', { ...warehouse, Active: true, site_id: LAKEVIEW_UUID })
  for (const [type, initial] of Object.entries(STOCK_NUMBER_PREFIXES))
    addLakeviewNode('SEQUENCE', { type, initial, size: 4, sequence: 0, site_id: LAKEVIEW })
  // One rate is text, so code that calculates with a rate has to convert it first, as `getTaxRate`
  // does.
  for (const Rate of [18, '12', 5]) addLakeviewNode('TAX', { Rate })
  for (const Unit of ['Nos', 'Metre', 'Litre', 'Kg', 'Packet', 'Pair']) addLakeviewNode('UNIT', { Unit })
  for (const Reason of REASONS) addLakeviewNode('REASON', { Reason })

  // The number runs on across the categories instead of starting again, so it also matches the
  // item's place in the whole catalogue.
  let n = 0
  for (const [Name, items] of Object.entries(CATALOGUE)) {
    const category = addLakeviewNode('ITEM_CATEGORY', { Name })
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
  // Halving `n` gives two neighbouring items the same tax. The sales price is the purchase price
  // plus 10 %, rounded up to a whole number: 18.4 gives 20.24 and so 21.
  const details = {
    Tax: nthInCycle(graph.findAll('TAX'), Math.floor(n / 2)).uuid,
    'HSN Code': 8400 + n * 7,
    'Location/Bin': `Rack ${(n % 6) + 1}`,
    'Bar Code': `0890${String(1000 + n * 37)}`,
    'Sales Price': Math.ceil(price * 1.1),
  }
  // Every fifth item stores its purchase price as text, and every ninth has no tax, sales price or
  // other details. Item 8 is one of the latter and also has movements, so code that prices lines
  // meets an undefined sales price.
  const { uuid: item_uuid } = graph.add('ITEM', LAKEVIEW_UUID, {
    Name,
    Category: category.uuid,
    Unit: graph.findAll('UNIT', { Unit })[0]!.uuid,
    'Purchase Price': n % 5 === 4 ? String(price) : price,
    ...(n % 9 !== 8 && details),
    created_by: SUPERVISOR_ID,
    created_at: timestamp(-120 * DAY),
  })
  // The names follow the order of WAREHOUSES. As an example, item 12 gets 40 in the main store, 12
  // in the plant room and 0 in the clubhouse.
  const [clubhouse, plant, main] = graph.findAll('WAREHOUSE').map(({ uuid }) => uuid)
  // Some items are out of stock, below their minimum or above their maximum. Only every fourth has movements.
  const quantities = {
    [main!]: n % 4 ? nthInCycle([35, 3, 48, 0, 22, 140, 60], n) : 40,
    [plant!]: n % 3 ? 0 : 12,
    [clubhouse!]: n % 5 ? 0 : 15,
  }
  // An item gets a STOCK node for each warehouse, even where the quantity is 0.
  for (const [warehouse, quantity] of Object.entries(quantities)) {
    const levels = { 'Min Stock': 5, 'Reorder Level': 10, 'Max Stock': 100 }
    graph.add('STOCK', LAKEVIEW_UUID, {
      item_uuid,
      warehouse,
      'Initial Stock': quantity,
      'Initial Cost': price,
      ...levels,
    })
  }
  // Only items sold by volume or weight have a batch, so this must stay the last step of the
  // function.
  if (Unit !== 'Litre' && Unit !== 'Kg') return
  const batch = {
    'Manufacturer Batch': `B-${2400 + n}`,
    'Manufactured Date': dayFromToday(-200),
    'Purchase Date': dayFromToday(-120),
  }
  // The expiry moves nine days per item: engine oil is item 21, so its batch expires 21 * 9 - 40 =
  // 149 days from today.
  graph.add('BATCH', LAKEVIEW_UUID, { item_uuid, warehouse: main, ...batch, 'Expiry Date': dayFromToday(n * 9 - 40) })
}

function addMovements(graph: Graph): void {
  // This picks the items for which `addItem` put 40 in the main store, as long as `findAll`
  // returns them in the order they were added.
  const movingItems = graph.findAll('ITEM').filter((_, n) => n % 4 === 0)
  const warehouse_id = graph.getByName('WAREHOUSE', 'Main store').uuid
  const getReasonUuid = (Reason: string) => graph.findAll('REASON', { Reason })[0]!.uuid
  // An item without a known tax counts as taxed at 0.
  const getTaxRate = (tax: string | 0) => Number(graph.get('TAX', String(tax))?.Rate ?? 0)

  // A movement has one to three lines. The step of 7 keeps them on different items, since 20 items
  // have movements and 0, 7 and 14 never meet within 20.
  const createPricedFields = (n: number, Quantity: number, priceKey: 'Purchase Price' | 'Sales Price') => {
    const entries = times((n % 3) + 1, (index) => nthInCycle(movingItems, n + index * 7)).map((item) => ({
      item,
      tax: [graph.get('TAX', item.Tax) ?? []].flat(),
    }))
    const lines = entries.map((item) =>
      createPricedLine({ item: item as unknown as StockItem, Quantity }, item.item[priceKey], getTaxRate),
    )
    return {
      warehouse_id,
      line_items: lines.map((line) => ({ ...line, item_id: line.item_uuid })),
      ...calculatePricedTotals(lines),
    }
  }
  // `lineFields` is spread last so that it can replace the quantity of 1, as the transfer does
  // with 3. The totals are taken afterwards and include that change.
  const createCountedFields = (uuid: string, Name: string, lineFields: AnyRecord) => {
    const line_items = [{ item_id: uuid, item_uuid: uuid, Name, Quantity: 1, ...lineFields }]
    return { line_items, ...calculateQuantityTotals(line_items) }
  }

  // The 24 rounds are two days apart and run from 47 days ago to yesterday. Each adds a receipt
  // and an issue, and three rounds in four add one further movement.
  times(24, (n) => {
    const stamps = {
      Date: dayFromToday(n * 2 - 47),
      created_at: timestamp((n * 2 - 47) * DAY),
      created_by: SUPERVISOR_ID,
    }
    const addSampleMovement = (kind: MovementKind, body: AnyRecord) =>
      addMovement(graph, kind, LAKEVIEW_UUID, { ...stamps, ...body })
    const { uuid, Name, 'Purchase Price': price } = nthInCycle(movingItems, n)

    addSampleMovement('RECEIVE', {
      ...createPricedFields(n, 10, 'Purchase Price'),
      Vendor: n % 6 ? nthInCycle(graph.findAll('VENDOR'), n).uuid : undefined,
    })
    const issue = addSampleMovement('ISSUE', {
      ...createPricedFields(n, 4, 'Sales Price'),
      user_id: n % 5 ? nthInCycle(OTHER_TECHNICIAN_IDS, n) : undefined,
    })
    if (n % 4 === 0) {
      // The issue line covers 4 pieces, so a quarter of its amount is the value of the one
      // returned. The line is marked with `Return: 1` to agree with the return added below.
      const Amount = graph.update(getLines(graph, issue)[0]!, { Return: 1 }).Amount / 4
      const lines = createCountedFields(uuid, Name, { Returnable: 4, Amount })
      addSampleMovement('RETURN', {
        ...lines,
        warehouse_id,
        Issue: issue.uuid,
        Reason: getReasonUuid('Not used'),
        'Total Amount': Amount,
      })
    } else if (n % 4 === 1) {
      // Rounds 1, 9 and 17 reduce the stock, while 5, 13 and 21 add to it.
      const [type, reasonName] = n % 8 === 1 ? ['reduce', 'Damaged'] : ['add', 'Stock count']
      const lines = createCountedFields(uuid, Name, { Value: Number(price) })
      // The price may be stored as text, hence the conversion. With a quantity of 1, the line's
      // value is also the total.
      addSampleMovement('ADJUST', {
        ...lines,
        warehouse_id,
        type,
        Reason: getReasonUuid(reasonName),
        'Total Value': Number(price),
      })
    } else if (n % 4 === 2) {
      const destination = graph.getByName('WAREHOUSE', 'Plant room').uuid
      addSampleMovement('TRANSFER', {
        ...createCountedFields(uuid, Name, { Quantity: 3 }),
        source: warehouse_id,
        destination,
        Reason: getReasonUuid('Needed elsewhere'),
      })
    }
  })
}
