import { expect, test } from 'vitest'
import { answerDialog, waitUntilSettled, getTopmostDialogProps, started, told } from '@/common/testing/harness'
import { openStockPage, named } from '../testing/inStock'
import { heldAt, sent } from '../testing/movements'
import { StockTransferController } from './StockTransferController'

const TAPE = 'Insulation tape'
const store = (name: string) => named('WAREHOUSE', name).uuid

async function openTransfer() {
  openStockPage()
  const went: string[] = []
  const transfer = await started(new StockTransferController((path) => went.push(path), named('ITEM', TAPE).uuid))
  transfer.reason = 'a reason'
  await transfer.setWarehouses(store('Main store'), store('Plant room'))
  await waitUntilSettled()
  const type = (at: number, quantity: number) => transfer.lines.updateAmount(transfer.lines.rows[at]!, quantity)
  return { transfer, went, type, held: heldAt('Main store', TAPE) }
}

test('two lines of one item share its stock at the source, and the transfer goes once', async () => {
  const { transfer, went, type, held } = await openTransfer()
  type(0, held - 1)
  transfer.lines.choose(transfer.lines.addItemRow(), named('ITEM', TAPE).uuid)
  type(1, 2)
  expect([told(), transfer.lines.rows[1]!.Quantity]).toEqual([['error: Quantity is greater than available.'], 0])

  type(1, 1)
  await Promise.all([transfer.transferStock(), transfer.transferStock()])
  expect(sent('stock/transfer')).toMatchObject([{ line_items: [{ sourceStock: held, destinationStock: 0 }, {}] }])
  expect([heldAt('Main store', TAPE), heldAt('Plant room', TAPE), went]).toEqual([0, held, ['/items']])
})

test('swapping keeps the quantity, and saving waits for the new source to refuse it', async () => {
  const { transfer, type, held } = await openTransfer()
  type(0, 2)
  void transfer.switchWarehouse()
  await transfer.transferStock()
  expect(transfer.lineOf(transfer.lines.filledRows[0]!)).toMatchObject({
    Quantity: 2,
    sourceStock: 0,
    destinationStock: held,
  })
  expect([told(), sent('stock/transfer')]).toEqual([['warning: Quantity is greater than available.'], []])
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
