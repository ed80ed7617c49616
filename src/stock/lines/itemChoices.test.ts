import { LAKEVIEW_UUID } from '@demo/maintenance/sites'
import { expect, onTestFinished, test } from 'vitest'
import { h, nextTick, render, shallowReactive, type Component } from 'vue'
import { demo, startController } from '@/common/testing/harness'
import type { Choice } from '@/common/ui/inputs/fields'
import { AddPurchaseRequestController } from '@/purchase/requests/AddPurchaseRequestController'
import { AddAdjustmentController } from '../adjustments/AddAdjustmentController'
import { StockIssueController } from '../issues/StockIssueController'
import { StockReceiveController } from '../receipts/StockReceiveController'
import { openStockPage, getDemoRecord } from '../testing/openStockPage'
import { StockTransferController } from '../transfers/StockTransferController'
import { DocumentLines } from './DocumentLines'
import LineTable from './LineTable.vue'

const NAME = 'Insulation tape'
const ignore = () => {}

/** Adds an item in a different category that has the same name as an item of the demo site. */
function addItemWithSameName() {
  const { graph } = demo.site
  const item = graph.add('ITEM', LAKEVIEW_UUID, { Name: NAME, Category: getDemoRecord('ITEM_CATEGORY', 'Safety').uuid })
  const warehouse = getDemoRecord('WAREHOUSE', 'Main store').uuid
  graph.add('STOCK', LAKEVIEW_UUID, { item_uuid: item.uuid, warehouse, 'Initial Stock': 5 })
}

async function openTransfer() {
  const transfer = await startController(new StockTransferController(ignore))
  await transfer.setWarehouses(getDemoRecord('WAREHOUSE', 'Main store').uuid, undefined)
  return transfer
}

test.each<[string, () => Promise<{ lines: { choices: Choice[] } }>]>([
  ['a receipt', () => startController(new StockReceiveController(ignore))],
  ['an issue', () => startController(new StockIssueController(ignore))],
  ['an adjustment', () => startController(new AddAdjustmentController())],
  ['a transfer', openTransfer],
  ['a purchase request', () => startController(new AddPurchaseRequestController(ignore))],
])('in %s, only items with the same name have more than their name as a label', async (_, openForm) => {
  openStockPage()
  addItemWithSameName()
  const { lines } = await openForm()
  const labels = lines.choices.map(({ label }) => label)
  const itemNames = demo.site.graph.findAll('ITEM').map(({ Name }) => Name)
  const extendedLabels = labels.filter((label) => !itemNames.includes(label))
  expect(extendedLabels).toEqual([expect.stringContaining(`${NAME} · `), expect.stringContaining(`${NAME} · `)])
  expect(new Set(labels).size).toBe(itemNames.length)
})

test('a line shows which of two items with the same name was chosen, even if the second one arrives later', async () => {
  const bolts = shallowReactive([{ id: 1, category: 'Safety', name: 'Bolt' }])
  const lines = new DocumentLines<(typeof bolts)[number]>({
    getItems: () => bolts,
    toChoice: ({ id, category, name }) => ({ value: id, label: name, getDetail: () => category }),
  })
  lines.chooseItem(lines.rows[0]!, 1)
  const host = document.body.appendChild(document.createElement('div'))
  render(h(LineTable as Component, { lines, columns: [] }), host)
  onTestFinished(() => render(null, host))
  const itemField = host.querySelector('input')!
  expect(itemField.value).toBe('Bolt')
  // The space is invisible, so the person sees two equal names.
  bolts.push({ id: 2, category: 'Electrical', name: 'Bolt ' })
  await nextTick()
  expect(itemField.value).toBe('Bolt · Safety')
})
