import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { answerDialog, demo, settled, shownDialog } from '@/common/testing/harness'
import { sequenceSetup } from '@/vantix/sequences/sequenceSetup'
import { DeleteItemController } from '../items/DeleteItemController'
import { inStock, named } from '../testing/inStock'
import { addCategory, addTax } from './create'
import { siteItems } from './itemLists'
import { itemCategories, taxes } from './lists'

test('a stored tax is among the choices when it is answered, and a refused one keeps its dialog', async () => {
  inStock()
  const adding = addTax().then((tax) => taxes.nameOf(tax?.uuid))
  await answerDialog({ Rate: 2.5 })
  expect(await adding).toBe('2.5%')

  demo.on('POST ppm/v3/tax', refusal('No'))
  void addTax()
  await answerDialog({ Rate: 3 })
  expect(shownDialog()?.heading).toBe('Add Tax')
})

test.each([true, false])(
  'a category is answered only with its sequence, which is offered again (%s)',
  async (isNumbered) => {
    inStock()
    const stop = demo.on('PUT ppm/site/:site/createsequence', refusal('No'))
    const adding = addCategory()
    void answerDialog({ Name: 'Garden' })
    await expect.poll(() => shownDialog()?.ok).toBe('Try Again')
    if (isNumbered) stop()
    await answerDialog({})
    if (!isNumbered) await answerDialog()
    expect((await adding)?.Name).toBe(isNumbered ? 'Garden' : undefined)
    expect(itemCategories.rows.at(-1)?.Name).toBe('Garden')
    expect(demo.bodies('PUT ppm/site/:site/createsequence').at(-1)).toEqual({
      site_id: 12,
      type: 'Garden',
      initial: 'Gar',
    })
  },
)

test('what is left empty in a sequence is not sent', async () => {
  inStock('purchase')
  void sequenceSetup('PURCHASE_ORDER')
  await answerDialog({ initial: '', size: 5, sequence: undefined })
  expect(demo.requests.at(-1)?.body).toEqual({ size: 5, site_id: 12, type: 'PURCHASE_ORDER' })
})

test.each([
  ['LED tube 20 W', false],
  ['Hard broom', true],
])('%s can be deleted: %s', async (name, isDeleted) => {
  inStock()
  await siteItems.need()
  const deleting = new DeleteItemController().deleteItem(siteItems.find(named('ITEM', name).uuid)!)
  await settled()
  await answerDialog({})
  expect([await deleting, demo.site.graph.all('ITEM', { Name: name }).length]).toEqual([isDeleted, isDeleted ? 0 : 1])
})
