import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { answerDialog, demo, waitUntilSettled, getTopmostDialogProps } from '@/common/testing/harness'
import { sequenceSetup } from '@/vantix/sequences/numberSequences'
import { DeleteItemController } from '../items/DeleteItemController'
import { openStockPage, getDemoRecord } from '../testing/openStockPage'
import { addCategory, addTax } from './addChoices'
import { siteItems } from './itemLists'
import { itemCategories, taxes } from './lists'

test('a new tax is among the choices once it is returned, and a refused one keeps its dialog open', async () => {
  openStockPage()
  const adding = addTax().then((tax) => taxes.getName(tax?.uuid))
  await answerDialog({ Rate: 2.5 })
  expect(await adding).toBe('2.5%')

  demo.setReply('POST ppm/v3/tax', refusal('No'))
  void addTax()
  await answerDialog({ Rate: 3 })
  expect(getTopmostDialogProps()?.heading).toBe('Add Tax')
})

test.each([true, false])(
  'a new category is returned only if the second attempt creates its number sequence (%s)',
  async (isNumbered) => {
    openStockPage()
    const stop = demo.setReply('PUT ppm/site/:site/createsequence', refusal('No'))
    const adding = addCategory()
    void answerDialog({ Name: 'Garden' })
    await expect.poll(() => getTopmostDialogProps()?.okLabel).toBe('Try Again')
    if (isNumbered) stop()
    await answerDialog({})
    if (!isNumbered) await answerDialog()
    expect((await adding)?.Name).toBe(isNumbered ? 'Garden' : undefined)
    expect(itemCategories.rows.at(-1)?.Name).toBe('Garden')
    expect(demo.getBodies('PUT ppm/site/:site/createsequence').at(-1)).toEqual({
      site_id: 12,
      type: 'Garden',
      initial: 'Gar',
    })
  },
)

test('empty fields of a sequence are not sent', async () => {
  openStockPage('purchase')
  void sequenceSetup('PURCHASE_ORDER')
  await answerDialog({ initial: '', size: 5, sequence: undefined })
  expect(demo.requests.at(-1)?.body).toEqual({ size: 5, site_id: 12, type: 'PURCHASE_ORDER' })
})

test.each([
  ['LED tube 20 W', false],
  ['Hard broom', true],
])('%s can be deleted: %s', async (name, isDeleted) => {
  openStockPage()
  await siteItems.loadIfNeeded()
  const deleting = new DeleteItemController().deleteItem(siteItems.findByUuid(getDemoRecord('ITEM', name).uuid)!)
  await waitUntilSettled()
  await answerDialog({})
  expect([await deleting, demo.site.graph.findAll('ITEM', { Name: name }).length]).toEqual([
    isDeleted,
    isDeleted ? 0 : 1,
  ])
})
