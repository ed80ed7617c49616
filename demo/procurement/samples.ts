import { dayFromToday, nthInCycle, times } from '../core/sampleHelpers'
import type { Graph } from '../maintenance/graph'
import { SUPERVISOR_ID } from '../maintenance/people'
import { LAKEVIEW_UUID } from '../maintenance/sites'

export function addProcurement(graph: Graph): void {
  const wo_uuid = graph.getByName('WORKORDER', 'Weekly check of the fire pump').uuid
  const order = { wo_uuid, po_date: dayFromToday(-2), exp_del_date: dayFromToday(5), ship_to: 'Main store, basement' }
  const po_uuid = graph.add('PO', LAKEVIEW_UUID, order).uuid
  for (const [Name, qty] of Object.entries({ 'V-belt B52': 2, 'LED tube 20 W': 1 })) {
    const price = Number(graph.getByName('ITEM', Name)['Purchase Price'])
    graph.add('PART', LAKEVIEW_UUID, { wo_uuid, Name, qty })
    graph.add('PART', LAKEVIEW_UUID, { po_uuid, Name, name: Name, qty, price, total: qty * price })
  }

  const vendors = graph.findAll('VENDOR', { site_uuid: LAKEVIEW_UUID })
  times(vendors.length * 2, (n) => {
    const Vendor = nthInCycle(vendors, n).uuid
    const Amount = 2500 + n * 750
    const Tax = n % 3 === 2 ? undefined : (Amount * 18) / 100
    graph.add('INVOICE', LAKEVIEW_UUID, {
      'Invoice No': `INV-${2041 + n}`,
      Date: dayFromToday(Math.min(0, n * 2 - 60)),
      Amount: n % 4 === 3 ? String(Amount) : Amount,
      Tax,
      Total: Amount + (Tax ?? 0),
      Vendor,
      po_uuid: graph.findAll('PURCHASE_ORDER', { Vendor, Status: 'RELEASED' })[0]?.uuid,
      created_by: SUPERVISOR_ID,
    })
  })
}
