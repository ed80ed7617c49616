import { expect, test } from 'vitest'
import {
  answerDialog,
  waitUntilSettled,
  getTopmostDialogProps,
  startController,
  getShownMessages,
} from '@/common/testing/harness'
import { openStockPage, getDemoRecord } from '../testing/openStockPage'
import { getDemoStock, getSentBodies } from '../testing/movements'
import { StockTransferController } from './StockTransferController'

const TAPE = 'Insulation tape'
const getWarehouseUuid = (name: string) => getDemoRecord('WAREHOUSE', name).uuid

async function openTransfer() {
  openStockPage()
  const openedPaths: string[] = []
  const transfer = await startController(
    new StockTransferController((path) => openedPaths.push(path), getDemoRecord('ITEM', TAPE).uuid),
  )
  transfer.reason = 'a reason'
  await transfer.setWarehouses(getWarehouseUuid('Main store'), getWarehouseUuid('Plant room'))
  await waitUntilSettled()
  const type = (at: number, quantity: number) => transfer.lines.updateAmount(transfer.lines.rows[at]!, quantity)
  return { transfer, openedPaths, type, availableStock: getDemoStock('Main store', TAPE) }
}

test('two lines of one item share its stock at the source, and the transfer is sent once', async () => {
  const { transfer, openedPaths, type, availableStock } = await openTransfer()
  type(0, availableStock - 1)
  transfer.lines.chooseItem(transfer.lines.addItemRow(), getDemoRecord('ITEM', TAPE).uuid)
  type(1, 2)
  expect([getShownMessages(), transfer.lines.rows[1]!.Quantity]).toEqual([
    ['error: Quantity is greater than available.'],
    0,
  ])

  type(1, 1)
  await Promise.all([transfer.transferStock(), transfer.transferStock()])
  expect(getSentBodies('stock/transfer')).toMatchObject([
    { line_items: [{ sourceStock: availableStock, destinationStock: 0 }, {}] },
  ])
  expect([getDemoStock('Main store', TAPE), getDemoStock('Plant room', TAPE), openedPaths]).toEqual([
    0,
    availableStock,
    ['/items'],
  ])
})

test('swapping the warehouses keeps the quantity, and the save checks it against the stock of the new source', async () => {
  const { transfer, type, availableStock } = await openTransfer()
  type(0, 2)
  void transfer.switchWarehouse()
  await transfer.transferStock()
  expect(transfer.toTransferLine(transfer.lines.filledRows[0]!)).toMatchObject({
    Quantity: 2,
    sourceStock: 0,
    destinationStock: availableStock,
  })
  expect([getShownMessages(), getSentBodies('stock/transfer')]).toEqual([
    ['warning: Quantity is greater than available.'],
    [],
  ])
})

test('the source cannot be the destination too', async () => {
  const { transfer, type } = await openTransfer()
  type(0, 1)
  await transfer.setWarehouses(transfer.source, transfer.source)
  expect(getTopmostDialogProps()?.lines).toEqual(['You have selected same warehouse for source and destination.'])
  await answerDialog()
  await transfer.transferStock()
  expect(getTopmostDialogProps()?.lines).toEqual(['Please select Reason, Source and Destination warehouse.'])
})
