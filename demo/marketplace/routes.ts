import { DEFAULT_MARKET } from '@/admin/facilities/marketplace/market'
import { acknowledge, withRecord, refusal, success, type Call, type Routes, type Site } from '../core/route'
import { nthInCycle, timestamp } from '../core/sampleHelpers'
import { marketplace, createReactions, type StoredOffer } from './records'

const SOCIETY_PATH = 'market/v1/society/:society'
const CATEGORY_PATH = `${SOCIETY_PATH}/market/:market/category/:category`

const SAMPLE_REVIEWS = ['Just as described.', 'Good value.', 'Came late, but worth the wait.']

const isPublished = ({ block_by, publish_to }: StoredOffer) => !block_by && (publish_to ?? '') > timestamp()
const isTrending = (item: StoredOffer) => isPublished(item) && item.clicks > 0

const getCategoryOffers = ({ params }: Call, site: Site) =>
  marketplace(site).items.filter(({ category_uuid }) => category_uuid === params.category)

const withOffer = withRecord('offer', ({ params }, site) =>
  marketplace(site).items.find(({ uuid }) => uuid === params.item),
)

const describeBlocking = (value: number) => (value ? 'blocked' : 'unblocked')

export const marketRoutes: Routes = {
  [`GET ${SOCIETY_PATH}/markets/get`]: ({ params }) =>
    success([{ ...DEFAULT_MARKET, uuid: 'market-1', society_uuid: `society-${params.society}` }]),
  [`POST ${SOCIETY_PATH}/market/post`]: acknowledge('The market has been created.'),

  [`GET ${SOCIETY_PATH}/market/:market/categories/get`]: (_, site) =>
    success(marketplace(site).categories.toSorted((one, other) => one.order! - other.order!)),
  [`POST ${SOCIETY_PATH}/market/:market/category/post`]: ({ body }, site) => {
    const { categories } = marketplace(site)
    if (categories.some(({ name }) => name === body.param.name)) return refusal('There is a category of this name.')
    categories.push({ uuid: `category-${categories.length + 1}`, name: body.param.name, order: categories.length })
    return success(categories.at(-1), 'The category has been added.')
  },
  [`PUT ${SOCIETY_PATH}/market/:market/categories`]: ({ body }, site) => {
    for (const category of marketplace(site).categories) {
      Object.assign(
        category,
        body.params.find(({ uuid }: typeof category) => uuid === category.uuid),
      )
    }
    return success(undefined, 'The categories have been updated.')
  },
  [`GET ${CATEGORY_PATH}/admindashboard/get`]: (call, site) => {
    const items = getCategoryOffers(call, site)
    return success({
      clicks: String(items.reduce((total, { clicks }) => total + clicks, 0)),
      active: items.filter(({ block_by }) => !block_by).length,
      publishes: items.filter(isPublished).length,
      trending: items.filter(isTrending).length,
    })
  },

  [`GET ${CATEGORY_PATH}/items/get`]: (call, site) => success(getCategoryOffers(call, site)),
  [`GET ${CATEGORY_PATH}/items/publish/get`]: (call, site) =>
    success(getCategoryOffers(call, site).filter(isPublished)),
  [`GET ${CATEGORY_PATH}/trendingitems/get`]: (call, site) => success(getCategoryOffers(call, site).filter(isTrending)),
  [`POST ${CATEGORY_PATH}/item/post`]: ({ params, body }, site) => {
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
  [`PUT ${CATEGORY_PATH}/item/:item/put`]: withOffer((item, { body }) =>
    success(Object.assign(item, body.param), 'The offer has been updated.'),
  ),
  [`POST ${CATEGORY_PATH}/item/:item/publish`]: withOffer((item, { body }) =>
    item.block_by
      ? refusal('A blocked offer cannot be published.')
      : success(Object.assign(item, body.param), 'The offer has been published.'),
  ),
  [`POST ${SOCIETY_PATH}/item/:item/sendnotifiy`]: acknowledge('The notification has been sent.'),
  [`POST ${SOCIETY_PATH}/item/:item/block`]: withOffer((item, { body }) => {
    item.block_by = body.value ? body.blockBy : null
    return success(undefined, `The offer has been ${describeBlocking(body.value)}.`)
  }),
  [`GET ${SOCIETY_PATH}/item/:item/reviews`]: withOffer((item) =>
    success(createReactions(item, 7, (n) => ({ rating: String(5 - (n % 3)), review: nthInCycle(SAMPLE_REVIEWS, n) }))),
  ),
  [`GET ${SOCIETY_PATH}/item/:item/reportabuse`]: withOffer((item) =>
    success(createReactions(item, item.block_by ? 3 : 0, () => ({ reason: 'Misleading claims' }))),
  ),
  [`GET ${SOCIETY_PATH}/item/:item/contactseller`]: withOffer((item) =>
    success(createReactions(item, 2, (n) => ({ message: nthInCycle(['Please call me.', 'Is it still on?'], n) }))),
  ),

  [`GET ${SOCIETY_PATH}/customers`]: ({ query }, site) =>
    success(marketplace(site).customers.flatMap(({ block, ...user }) => (block === Number(query.block) ? user : []))),
  [`POST ${SOCIETY_PATH}/user/:user/block`]: ({ params, body }, site) => {
    const customer = marketplace(site).customers.find(({ user_id }) => user_id === Number(params.user))
    if (!customer) return refusal('There is no such user.')
    Object.assign(customer, { block: body.value, remarks: body.remarks })
    return success(undefined, `The user has been ${describeBlocking(body.value)}.`)
  },
}
