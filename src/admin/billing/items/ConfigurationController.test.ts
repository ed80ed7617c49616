import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { answerDialog, demo, waitUntilSettled, getShownMessages } from '@/common/testing/harness'
import { openScreen } from '@/admin/testing/openScreen'
import { copyToAll } from './billingItem'
import { ConfigurationController } from './ConfigurationController'

test('all new items get the entered section, and each has its own prices', async () => {
  const screen = await openScreen(ConfigurationController)
  screen.openNewItemsForm()
  const { newItemsForm } = await waitUntilSettled(screen)
  newItemsForm.sectionName = 'Water'
  newItemsForm.addItem()
  newItemsForm.addItemWithReading()
  newItemsForm.items[1]!.priceUnit[0]!.price = 42
  copyToAll(newItemsForm.items[1]!.priceUnit, 'price')
  await screen.saveNewItems()
  await waitUntilSettled()

  const [plain, metered] = screen.list.rows.slice(-2)
  expect([plain, metered]).toMatchObject([{ section: 'Water' }, { section: 'Water', column_name: 'grid' }])
  await screen.loadItem(metered!)
  expect(new Set(screen.prices.rows.map(({ price }) => price))).toEqual(new Set([42]))
  await screen.loadItem(plain!)
  expect(screen.prices.rows[0]!.price).toBeUndefined()
})

test('if the service refuses a deletion, its reason is shown and the item stays in the list', async () => {
  demo.setReply('DELETE main/delateBillingItem/:id', refusal('The item is in use.'))
  const screen = await openScreen(ConfigurationController)
  void screen.deletebillingItem(screen.list.rows[0]!)
  await answerDialog({})
  expect(getShownMessages()).toEqual(['error: The item is in use.'])
  expect(screen.list.rows).toHaveLength(3)
})
