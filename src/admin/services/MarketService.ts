import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { getSignedInUser } from '@/common/session/session'
import { settings } from '@/common/settings'
import { uploadPublicFile } from '@/common/files/publicUpload'

interface MarketBody {
  param: object
  /** The id by which the marketplace service knows the society. */
  societyUUID?: string
}

type ReportQuery = { societyUUID: string; from?: string | null; to?: string | null }

const getMarketUrl = (path: string) => settings.MARKET_SERVER_URL + DataService.societyPath(path)

const get = (path: string, query = {}) => DataService.getMethod(getMarketUrl(path), query)
const post = <Data>(path: string, body?: object) => DataService.postMethod<ApiReply<Data>>(getMarketUrl(path), body)
const put = <Data>(path: string, body: object) => DataService.putMethod<ApiReply<Data>>(getMarketUrl(path), body)

const getCategoryPath = (market: string, category: string, path: string) =>
  encodedPath`market/${market}/category/${category}/` + path

function addSignedInUser(body: MarketBody, userIdField: 'created_by' | 'updated_by' | 'publish_by'): MarketBody {
  const { role, id } = getSignedInUser()
  return { ...body, param: { ...body.param, ...(role === 'admin' && { actor: 'ADMIN' }), [userIdField]: id } }
}

/** The marketplace service calls an offer "item". The ids of markets, categories and items are uuids. */
export const MarketService = {
  getUsersList: () => DataService.getRequest(encodedPath`users/${getSignedInUser().societyId}`),
  uploadImages: (file: File) => uploadPublicFile(file, 'marketPlace', `offer_${Date.now()}${Math.random()}`),

  addMarketPlaceForSociety: (body: MarketBody) => post('market/post', body),
  getMarketPlace: () => get('markets/get'),

  addCategory: <Category>(market: string, body: MarketBody) =>
    post<Category>(encodedPath`market/${market}/category/post`, addSignedInUser(body, 'created_by')),
  updateCategory: (market: string, body: { params: object[] }) => put(encodedPath`market/${market}/categories`, body),
  getCategories: (market: string) => get(encodedPath`market/${market}/categories/get`),
  getCategoryByUUID: (market: string, category: string) => get(getCategoryPath(market, category, 'get')),
  getAdminDashboardData: (market: string, category: string) =>
    get(getCategoryPath(market, category, 'admindashboard/get')),
  getTrendingItemOfCategory: (market: string, category: string) =>
    get(getCategoryPath(market, category, 'trendingitems/get')),

  getAllItem: (market: string, category: string, param = '') =>
    get(getCategoryPath(market, category, 'items/get'), { param }),
  getPublishItemsOfCategory: (market: string, category: string, param = '') =>
    get(getCategoryPath(market, category, 'items/publish/get'), { param }),
  getItem: (market: string, category: string, item: string) =>
    get(getCategoryPath(market, category, encodedPath`item/${item}/get`)),
  addItem: <Item>(market: string, category: string, body: MarketBody) =>
    post<Item>(getCategoryPath(market, category, 'item/post'), addSignedInUser(body, 'created_by')),
  updateItem: <Item>(market: string, category: string, item: string, body: MarketBody) =>
    put<Item>(getCategoryPath(market, category, encodedPath`item/${item}/put`), addSignedInUser(body, 'updated_by')),
  publishItem: (market: string, category: string, item: string, body: MarketBody) =>
    post(getCategoryPath(market, category, encodedPath`item/${item}/publish`), addSignedInUser(body, 'publish_by')),
  // The service expects the spelling "sendnotifiy".
  notifyItem: (item: string) => post(encodedPath`item/${item}/sendnotifiy`),
  blockUserItem: (item: string, body: object) => post(encodedPath`item/${item}/block`, body),
  getItemReview: (item: string) => get(encodedPath`item/${item}/reviews`),
  getAbuseReport: (item: string, query: ReportQuery) => get(encodedPath`item/${item}/reportabuse`, query),
  getContactSeller: (item: string, query: ReportQuery) => get(encodedPath`item/${item}/contactseller`, query),

  appUserList: (query: { societyUUID: string; block: number }) => get('customers', query),
  blockAppUser: (user: number | string, body: object) => post(encodedPath`user/${user}/block`, body),
  residentOffer: (user: number | string, societyUUID: string, block: number) =>
    get(encodedPath`user/${user}/items`, { societyUUID, block }),
}
