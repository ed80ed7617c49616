import { refusal, success } from '@demo/core/route'
import { describe, expect, onTestFinished, test, vi } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { answerDialog, demo, waitUntilSettled, getTopmostDialogProps, getShownMessages } from '@/common/testing/harness'
import { closeTopmostView, hasUnsavedChanges } from '@/common/ui/dialogs/backStack'
import { closeDialogs } from '@/common/ui/dialogs/openDialog'
import { MarketplaceController } from './MarketplaceController'
import { getdateWise } from './moderation/dateRange'

const BASE = 'market/v1/society/12'
const getSentBodies = (method: string, end: string) =>
  demo.requests.filter((call) => call.method === method && call.path.endsWith(end)).map(({ body }) => body)
const picture = new File(['x'], 'cake.png', { type: 'image/png' })

describe('categories', () => {
  test.each([
    [success([]), 1],
    [refusal('Not now'), 0],
  ])('if the list of markets is %j, %i default markets are created', async (reply, count) => {
    demo.setReply(`GET ${BASE}/markets/get`, reply)
    const { categories } = await openScreen(MarketplaceController)
    expect(getSentBodies('POST', 'market/post')).toHaveLength(count)
    void categories.editCategory()
    await answerDialog({ name: 'Books' })
    expect(getShownMessages()).toEqual(['warning: Market place not initialize, category can not be added !'])
  })

  test('renaming sends one category, and a new order sends all of them', async () => {
    const { categories } = await openScreen(MarketplaceController)
    void categories.editCategory(categories.categoryArray[1])
    await answerDialog({ name: 'Help' })
    categories.moveCategory(2, 0)
    await waitUntilSettled(categories.onClickUpdateCategory())
    const [rename, order] = getSentBodies('PUT', 'categories')
    expect(rename).toEqual({ params: [{ name: 'Help', uuid: 'category-2' }] })
    expect(order!.params).toMatchObject([3, 1, 2].map((n, order) => ({ uuid: `category-${n}`, order })))
    expect(categories.categoryArrayOrder).toBeUndefined()
  })

  test('an unsaved order is kept when a category is renamed, and leaving the screen asks first', async () => {
    const { categories } = await openScreen(MarketplaceController)
    const order = () => categories.categoryArray.map(({ uuid }) => uuid.at(-1)).join('')
    categories.moveCategory(2, 0)
    void categories.editCategory(categories.categoryArray[1])
    await answerDialog({ name: 'Help' })
    expect([order(), hasUnsavedChanges()]).toEqual(['312', true])
    closeDialogs()
    closeTopmostView()
    await answerDialog({})
    expect([order(), hasUnsavedChanges()]).toEqual(['123', false])
  })
})

describe('offers', () => {
  test('a new offer shows the last failed check, takes ten images, and has no ADMIN role if a supervisor adds it', async () => {
    const { offerForm, offers, editItem, saveOffer } = await openScreen(MarketplaceController, { as: 'supervisor' })
    editItem()
    await saveOffer()
    expect(getShownMessages()).toEqual(['warning: Please Enter Description'])
    offerForm.addItem = { name: 'Cake', description: 'Plum', price: 200, price_off: 50 }
    await Promise.all(Array.from({ length: 11 }, () => offerForm.uploadImage(picture)))
    await waitUntilSettled(saveOffer())
    const seller = { seller_name: '', seller_phone: '', seller_address: '' }
    const param = {
      ...offerForm.addItem,
      ...seller,
      percent_off: 25,
      rating: '',
      images: offerForm.imagesUrl,
      created_by: 2,
    }
    expect(getSentBodies('POST', 'item/post')).toEqual([{ param, societyUUID: 'society-12' }])
    expect(param.images).toHaveLength(10)
    expect(offers.categoriesItem.rows.at(-1)!.name).toBe('Cake')
  })

  test('a refused edit does not change the list, and the next new offer has an empty form', async () => {
    const { offerForm, offers, editItem, saveOffer } = await openScreen(MarketplaceController)
    const [offer] = offers.categoriesItem.rows
    editItem(offer)
    Object.assign(offerForm.addItem, { name: 'Other', price: undefined })
    demo.setReply(`PUT ${BASE}/*`, refusal('Not now'))
    await saveOffer()
    expect([getShownMessages(), offer!.name]).toEqual([['error: Not now'], 'Home-made tiffin'])
    expect(getSentBodies('PUT', '/put')[0]!.param).toMatchObject({
      percent_off: null,
      actor: 'ADMIN',
      updated_by: 1,
      images: offer!.images,
    })
    editItem()
    expect(offerForm.addItem).toEqual({})
  })
})

describe('moderation', () => {
  async function openOffer() {
    const market = await openScreen(MarketplaceController)
    await market.selectedItemShow(market.offers.categoriesItem.rows[0]!)
    return market
  }

  test('publishing checks the dates, shows a refusal, and then returns to the list of offers', async () => {
    const { moderation, page } = await openOffer()
    void moderation.setPublishItem()
    expect(getTopmostDialogProps()).toHaveProperty('publishItem.stop_date')
    const window = { start_date: '2099-01-02T10:00', stop_date: '2099-01-02T10:00', is_notify: true }
    await answerDialog({ ...window, stop_date: '2099-01-01T10:00' })
    expect(getShownMessages()).toEqual(['warning: End Date Must Be Greater Then Start Date !'])
    const accept = demo.setReply(`POST ${BASE}/*`, refusal('Not now'))
    await answerDialog(window)
    expect(getShownMessages()).toContain('error: Not now')
    accept()
    await answerDialog(window)
    expect(getSentBodies('POST', 'publish')[1]!.param).toEqual({
      ...{ publish_from: '2099-01-02 10:00:00', publish_to: '2099-01-02 10:00:00', is_notify: true },
      ...{ send_notify: '["resident","tenant"]', actor: 'ADMIN', publish_by: 1 },
    })
    expect(page.view).toBe('read')
  })

  test('a block sends its remark, an unblock sends none, and the lists are updated', async () => {
    const { moderation, offers, appUsers } = await openOffer()
    void moderation.blockItem(1)
    await answerDialog({ remark: 'Spam' })
    await offers.filterItem('block')
    expect(offers.categoriesItem.table.rows[0]!.uuid).toBe('item-1')
    await appUsers.getAllAppUsers(1)
    const blocked = appUsers.appUserList.rows[0]!
    void appUsers.blockUser(blocked, 0)
    await answerDialog({ remark: 'Sorry' })
    const by = { blockBy: { actor: 'ADMIN', user_id: 1 }, societyUUID: 'society-12' }
    expect(getSentBodies('POST', 'block')).toEqual([
      { ...by, value: 1, remarks: 'Spam' },
      { ...by, value: 0, remarks: '' },
    ])
    expect([appUsers.listedBlockValue, appUsers.appUserList.rows.at(-1)!.user_id]).toEqual([0, blocked.user_id])
  })

  test('one month before 31 May is 30 April, the last day of the shorter month', () => {
    vi.setSystemTime(new Date(2025, 4, 31))
    onTestFinished(() => void vi.useRealTimers())
    expect(getdateWise('month', 1)).toEqual({ previousDate: '2025-04-30', currentDate: '2025-05-31' })
  })
})
