import { DEFAULT_MARKET } from '@/admin/facilities/marketplace/market'
import { acknowledge, withRecord, refusal, success, type Call, type Routes, type Site } from '../core/route'
import { nthInCycle, timestamp } from '../core/sample'
import { marketplace, reactionsTo, type Item } from './records'

const BASE = 'market/v1/society/:society'
const CATEGORY = `${BASE}/market/:market/category/:category`

const REVIEWS = ['Just as described.', 'Good value.', 'Came late, but worth the wait.']

const isLive = ({ block_by, publish_to }: Item) => !block_by && (publish_to ?? '') > timestamp()
const isTrending = (item: Item) => isLive(item) && item.clicks > 0

const itemsIn = ({ params }: Call, site: Site) =>
  marketplace(site).items.filter(({ category_uuid }) => category_uuid === params.category)

const onItem = withRecord('offer', ({ params }, site) => marketplace(site).items.find(({ uuid }) => uuid === params.item))

const blocked = (value: number) => (value ? 'blocked' : 'unblocked')

export const marketRoutes: Routes = {
  [`GET ${BASE}/markets/get`]: ({ params }) =>
    success([{ ...DEFAULT_MARKET, uuid: 'market-1', society_uuid: `society-${params.society}` }]),
  [`POST ${BASE}/market/post`]: acknowledge('The market has been created.'),

  [`GET ${BASE}/market/:market/categories/get`]: (_, site) =>
    success(marketplace(site).categories.toSorted((one, other) => one.order! - other.order!)),
  [`POST ${BASE}/market/:market/category/post`]: ({ body }, site) => {
    const { categories } = marketplace(site)
    if (categories.some(({ name }) => name === body.param.name)) return refusal('There is a category of this name.')
    categories.push({ uuid: `category-${categories.length + 1}`, name: body.param.name, order: categories.length })
    return success(categories.at(-1), 'The category has been added.')
  },
  [`PUT ${BASE}/market/:market/categories`]: ({ body }, site) => {
    for (const kept of marketplace(site).categories) {
      Object.assign(
        kept,
        body.params.find(({ uuid }: typeof kept) => uuid === kept.uuid),
      )
    }
    return success(undefined, 'The categories have been updated.')
  },
  [`GET ${CATEGORY}/admindashboard/get`]: (call, site) => {
    const items = itemsIn(call, site)
    return success({
      clicks: String(items.reduce((total, { clicks }) => total + clicks, 0)),
      active: items.filter(({ block_by }) => !block_by).length,
      publishes: items.filter(isLive).length,
      trending: items.filter(isTrending).length,
    })
  },

  [`GET ${CATEGORY}/items/get`]: (call, site) => success(itemsIn(call, site)),
  [`GET ${CATEGORY}/items/publish/get`]: (call, site) => success(itemsIn(call, site).filter(isLive)),
  [`GET ${CATEGORY}/trendingitems/get`]: (call, site) => success(itemsIn(call, site).filter(isTrending)),
  [`POST ${CATEGORY}/item/post`]: ({ params, body }, site) => {
    const { items } = marketplace(site)
    items.push({
      ...body.param,
      uuid: `item-${items.length + 1}`,
      category_uuid: params.category,
      created_at: timestamp(),
      clicks: 0,
    })
    return success(items.at(-1), 'The offer has been added.')
  },
  [`PUT ${CATEGORY}/item/:item/put`]: onItem((item, { body }) =>
    success(Object.assign(item, body.param), 'The offer has been updated.'),
  ),
  [`POST ${CATEGORY}/item/:item/publish`]: onItem((item, { body }) =>
    item.block_by
      ? refusal('A blocked offer cannot be published.')
      : success(Object.assign(item, body.param), 'The offer has been published.'),
  ),
  [`POST ${BASE}/item/:item/sendnotifiy`]: acknowledge('The notification has been sent.'),
  [`POST ${BASE}/item/:item/block`]: onItem((item, { body }) => {
    item.block_by = body.value ? body.blockBy : null
    return success(undefined, `The offer has been ${blocked(body.value)}.`)
  }),
  [`GET ${BASE}/item/:item/reviews`]: onItem((item) =>
    success(reactionsTo(item, 7, (n) => ({ rating: String(5 - (n % 3)), review: nthInCycle(REVIEWS, n) }))),
  ),
  [`GET ${BASE}/item/:item/reportabuse`]: onItem((item) =>
    success(reactionsTo(item, item.block_by ? 3 : 0, () => ({ reason: 'Misleading claims' }))),
  ),
  [`GET ${BASE}/item/:item/contactseller`]: onItem((item) =>
    success(reactionsTo(item, 2, (n) => ({ message: nthInCycle(['Please call me.', 'Is it still on?'], n) }))),
  ),

  [`GET ${BASE}/customers`]: ({ query }, site) =>
    success(marketplace(site).customers.flatMap(({ block, ...user }) => (block === Number(query.block) ? user : []))),
  [`POST ${BASE}/user/:user/block`]: ({ params, body }, site) => {
    const customer = marketplace(site).customers.find(({ user_id }) => user_id === Number(params.user))
    if (!customer) return refusal('There is no such user.')
    Object.assign(customer, { block: body.value, remarks: body.remarks })
    return success(undefined, `The user has been ${blocked(body.value)}.`)
  },
}
