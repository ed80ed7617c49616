import { formatToMinute, type DateValue } from '@/common/format/dates'
import { removeEmptyFields } from '@/common/format/lookupMaps'
import { encodedPath, type Query } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { openWithSession } from '@/common/http/openWithSession'
import { getAllAssetDisplay, getAllCategoriesBySociety } from './assetLookUps'
import { requestWithSessionHeader, getOwnSiteId } from './AuthService'

type Id = string | number
type Ids = readonly Id[]

const get = (path: string, query?: Query) => requestWithSessionHeader(DataService.getVantixURL() + path, query)

/** The name of the parameter for the site's id differs between the service's requests. */
const createSiteDataLoader = (siteParameter: string) => (path: string, query?: Query) =>
  get(path, { [siteParameter]: getOwnSiteId(), ...query })
const getWithSiteId = createSiteDataLoader('site_id')
const getWithSocietyId = createSiteDataLoader('society_id')
const getWithCamelCaseSocietyId = createSiteDataLoader('societyId')

const createCategoryDataLoader = (path: string) => (from_date: string, to_date: string, ids?: Ids) =>
  getWithSocietyId(path, { from_date, to_date, ...(ids?.length && { category_filter: 1, category_ids: ids.join() }) })

const createPerformanceLoader = (order: 'asc' | 'desc') => (from: string, per_page: Id, page_no: Id) =>
  getWithSocietyId(`/employee/performance/${order}`, { from, per_page, page_no })

function getCriticalEquipmentStatus(from: string, to: string, filter?: { type?: string; uuid?: string }) {
  const getUuidIfType = (type: string) => (filter?.type === type ? filter.uuid : undefined)
  return getWithSiteId('/equipmentstatus', {
    from,
    to,
    asset_uuid: getUuidIfType('ASSET'),
    category_uuid: getUuidIfType('CATEGORY'),
  })
}

function getItemTxn(warehouse: Id, from: string, to: string, view?: string, categories?: Ids, items?: Ids) {
  const path = '/itemtransactionreport'
  const query = { warehouse, from, to, view: view || 'data', 'categories[]': categories, 'items[]': items }
  if (view !== 'export') return getWithSiteId(path, query)
  openWithSession(DataService.getVantixURL() + path, { site_id: getOwnSiteId(), ...query })
}

interface IotFilter {
  from?: DateValue
  to?: DateValue
  limit?: Id
  page?: Id
}

function getIOTData(type: string, device?: Id, fields?: Id | Ids, { from, to, limit, page }: IotFilter = {}) {
  const query = {
    device,
    fields: [fields].flat().join(),
    from: formatToMinute(from),
    to: formatToMinute(to),
    limit,
    page,
  }
  return requestWithSessionHeader(DataService.getVantixURL('v1') + encodedPath`/site/${getOwnSiteId()}/iot/data`, {
    type,
    ...removeEmptyFields(query),
  })
}

/** The administration app's requests to the maintenance service, for the user's own society. */
export const VantixService = {
  // Work orders
  getWoStats: (from_date?: string, breakdown?: boolean | Id) =>
    getWithSiteId('/workorder/stats', removeEmptyFields({ from_date, breakdown })),
  getWoStatsBetweenDates: createCategoryDataLoader('/workorder/stats/betweendates'),
  getWoStatsByCategoryBetweenDates: createCategoryDataLoader('/workorder/statsbycategory/betweendates'),
  getUnassigendNotCompletedWorkorder: createCategoryDataLoader('/workorder/unassigned'),
  getWoRatio: (from: string) => getWithSocietyId('/wo/ratio', { from }),
  getWoAverageComplitionTime: (from: string) => getWithSocietyId('/wo/employee/complition/time', { from }),
  getWorkOrderTypeSummary: (from: string, to: string) => get('/workordertypesummarydates', { from, to }),
  getWorkOrderListBetweenDates: (from: string, to: string, criteria?: string) =>
    getWithSiteId('/workorderlistbetweendates', { from, to, per_page: 100, ...removeEmptyFields({ criteria }) }),
  getChecklistCompletionChart: (date: string) => get('/workordercompletion', { date }),
  getPmCompliance: (from: string) => getWithSocietyId('/pmcompliance', { from }),
  getPPMCategories: () => getWithSiteId('/category/ppm'),

  // Staff
  getAttendanceStatusChart: (from_date: string, to_date: string) =>
    getWithSocietyId('/categoryattendance', { from_date, to_date }),
  getEmployeePerformanceAsc: createPerformanceLoader('asc'),
  getEmployeePerformanceDesc: createPerformanceLoader('desc'),

  // Assets
  getAllAssetDisplay,
  getAllCategoriesBySociety,
  getTotalAssetBySociety: () => getWithCamelCaseSocietyId('/asset/society/all'),
  getAssetWorkorder: (from_date: string) => getWithSocietyId('/asset/workorder/dates', { from_date }),
  getAssetHealth: (from: string) => getWithSocietyId('/asset/health', { from }),
  getAllUptimeObjs: () => getWithSiteId('/uptime/assetcategory'),
  getCriticalEquipmentStatus,
  getDgUsageStatusChart: (from: string, to: string, assetID?: Id) =>
    getWithSocietyId('/dgefficiencystock', { from, to, asset_id: assetID ?? '' }),
  getAmmoniaFootfalls: () => getWithSocietyId('/footfallammonia'),
  getIOTData,

  // Breakdowns
  getBreakdownAsset: () => getWithCamelCaseSocietyId('/asset/breakdown/open'),
  getAssetBreakdownAll: () => getWithCamelCaseSocietyId('/asset/breakdown/all'),
  getAssetBreakdowns: (id: Id) => getWithSiteId('/asset/breakdown/all', { id }),
  getAssetsBreakdownCount: (from_date: string) => getWithSocietyId('/asset/breakdown/count', { from_date }),
  getAssetBreakdownSummary: (ids?: Ids) =>
    get('/assetsbreakdownsummary', removeEmptyFields({ asset_ids: ids?.join() })),
  getTotalBreakdown: () => getWithSocietyId('/workorder/breakdown/all'),
  getTotalBreakdownTimeline: (date: string) => getWithSocietyId('/workorder/breakdown/all/date', { date }),
  getTotalClosedBreakdown: () => getWithSocietyId('/workorder/breakdown/closed'),
  getTotalClosedBreakdownTimeline: (date: string) => getWithSocietyId('/workorder/breakdown/closed/date', { date }),
  getMTBF: (from: string) => getWithSocietyId('/mtbf', { from }),

  // Compliance and contracts
  getCompliancesChart: () => getWithSocietyId('/compliancesummary'),
  getAmcBetweenDates: (from: string, to: string, category_uuid?: string) =>
    getWithSiteId('/amc/betweendates', { from, to, ...removeEmptyFields({ category_uuid }) }),
  getAllContractCategories: () => getWithSiteId('/category/contract'),

  // Stock
  getAllWarehouses: () => getWithSocietyId('/warehouse/societyId'),
  getAllItemCategories: () => getWithSiteId('/category/item/siteid'),
  getAllInventoryItems: () => getWithSocietyId('/items/available'),
  getAvailableItem: () => getWithSocietyId('/items/available'),
  getUnderThresholdItem: () => getWithSocietyId('/items/under/threshold'),
  getAboveMaxStockItem: () => getWithSocietyId('/items/above/stock'),
  getOutOfStockItem: () => getWithSocietyId('/items/out/stock'),
  getItemsAvailailityCount: () => getWithSocietyId('/item/availability/count'),
  getItemStatus: (warehouse_id: Id) => getWithSocietyId('/item/availability/count/warehouse', { warehouse_id }),
  getItemDistriution: (warehouse_id?: Id) =>
    getWithSocietyId('/item/distribution', removeEmptyFields({ warehouse_id })),
  getMostActiveItem: (per_page: Id) => getWithSocietyId('/item/most/active', { page_no: 1, per_page }),
  getItemExpiryCount: (from: string, to: string, warehouse_id: Id) =>
    getWithSocietyId('/items/expiry/count/warehouse', { warehouse_id, from, to }),
  getProcurementChart: (warehouse_uuid?: string, category_uuid?: string) =>
    getWithSocietyId('/inventorysummary', removeEmptyFields({ warehouse_uuid, category_uuid })),
  getItemTxn,
  /** Unlike the service's other requests, this request has no session header. */
  getItemWithAllDetails: (site_id: Id, per_page: Id, page_no: Id) =>
    DataService.getMethod(`${DataService.getVantixURL()}/item/all/detail`, { site_id, per_page, page_no }),
}
