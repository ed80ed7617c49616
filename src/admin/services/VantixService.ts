import { formatToMinute, type DateValue } from '@/common/format/dates'
import { removeEmptyFields } from '@/common/format/lookupMaps'
import { encodedPath, type Query } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { openWithSession } from '@/common/http/openWithSession'
import { getAllAssetDisplay, getAllCategoriesBySociety } from './assetLookUps'
import { getWithHeader, getOwnSiteId } from './AuthService'

type Id = string | number
type Ids = readonly Id[]

const get = (path: string, query?: Query) => getWithHeader(DataService.getVantixURL() + path, query)

/** The service wants the site under a name that differs by call. */
const naming = (key: string) => (path: string, query?: Query) => get(path, { [key]: getOwnSiteId(), ...query })
const bySite = naming('site_id')
const bySociety = naming('society_id')
const bySocietyId = naming('societyId')

const ofCategories = (path: string) => (from_date: string, to_date: string, ids?: Ids) =>
  bySociety(path, { from_date, to_date, ...(ids?.length && { category_filter: 1, category_ids: ids.join() }) })

const performance = (order: 'asc' | 'desc') => (from: string, per_page: Id, page_no: Id) =>
  bySociety(`/employee/performance/${order}`, { from, per_page, page_no })

function getCriticalEquipmentStatus(from: string, to: string, of?: { type?: string; uuid?: string }) {
  const uuidAs = (type: string) => (of?.type === type ? of.uuid : undefined)
  return bySite('/equipmentstatus', { from, to, asset_uuid: uuidAs('ASSET'), category_uuid: uuidAs('CATEGORY') })
}

/** The view "export" opens a download, and answers nothing. */
function getItemTxn(warehouse: Id, from: string, to: string, view?: string, categories?: Ids, items?: Ids) {
  const path = '/itemtransactionreport'
  const query = { warehouse, from, to, view: view || 'data', 'categories[]': categories, 'items[]': items }
  if (view !== 'export') return bySite(path, query)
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
  return getWithHeader(DataService.getVantixURL('v1') + encodedPath`/site/${getOwnSiteId()}/iot/data`, {
    type,
    ...removeEmptyFields(query),
  })
}

/** What the administration app reads of the maintenance service, for the user's own society. */
export const VantixService = {
  // Work orders
  getWoStats: (from_date?: string, breakdown?: boolean | Id) =>
    bySite('/workorder/stats', removeEmptyFields({ from_date, breakdown })),
  getWoStatsBetweenDates: ofCategories('/workorder/stats/betweendates'),
  getWoStatsByCategoryBetweenDates: ofCategories('/workorder/statsbycategory/betweendates'),
  getUnassigendNotCompletedWorkorder: ofCategories('/workorder/unassigned'),
  getWoRatio: (from: string) => bySociety('/wo/ratio', { from }),
  getWoAverageComplitionTime: (from: string) => bySociety('/wo/employee/complition/time', { from }),
  getWorkOrderTypeSummary: (from: string, to: string) => get('/workordertypesummarydates', { from, to }),
  getWorkOrderListBetweenDates: (from: string, to: string, criteria?: string) =>
    bySite('/workorderlistbetweendates', { from, to, per_page: 100, ...removeEmptyFields({ criteria }) }),
  getChecklistCompletionChart: (date: string) => get('/workordercompletion', { date }),
  getPmCompliance: (from: string) => bySociety('/pmcompliance', { from }),
  getPPMCategories: () => bySite('/category/ppm'),

  // Staff
  getAttendanceStatusChart: (from_date: string, to_date: string) =>
    bySociety('/categoryattendance', { from_date, to_date }),
  getEmployeePerformanceAsc: performance('asc'),
  getEmployeePerformanceDesc: performance('desc'),

  // Assets
  getAllAssetDisplay,
  getAllCategoriesBySociety,
  getTotalAssetBySociety: () => bySocietyId('/asset/society/all'),
  getAssetWorkorder: (from_date: string) => bySociety('/asset/workorder/dates', { from_date }),
  getAssetHealth: (from: string) => bySociety('/asset/health', { from }),
  getAllUptimeObjs: () => bySite('/uptime/assetcategory'),
  getCriticalEquipmentStatus,
  getDgUsageStatusChart: (from: string, to: string, assetID?: Id) =>
    bySociety('/dgefficiencystock', { from, to, asset_id: assetID ?? '' }),
  getAmmoniaFootfalls: () => bySociety('/footfallammonia'),
  getIOTData,

  // Breakdowns
  getBreakdownAsset: () => bySocietyId('/asset/breakdown/open'),
  getAssetBreakdownAll: () => bySocietyId('/asset/breakdown/all'),
  getAssetBreakdowns: (id: Id) => bySite('/asset/breakdown/all', { id }),
  getAssetsBreakdownCount: (from_date: string) => bySociety('/asset/breakdown/count', { from_date }),
  getAssetBreakdownSummary: (ids?: Ids) =>
    get('/assetsbreakdownsummary', removeEmptyFields({ asset_ids: ids?.join() })),
  getTotalBreakdown: () => bySociety('/workorder/breakdown/all'),
  getTotalBreakdownTimeline: (date: string) => bySociety('/workorder/breakdown/all/date', { date }),
  getTotalClosedBreakdown: () => bySociety('/workorder/breakdown/closed'),
  getTotalClosedBreakdownTimeline: (date: string) => bySociety('/workorder/breakdown/closed/date', { date }),
  getMTBF: (from: string) => bySociety('/mtbf', { from }),

  // Compliance and contracts
  getCompliancesChart: () => bySociety('/compliancesummary'),
  getAmcBetweenDates: (from: string, to: string, category_uuid?: string) =>
    bySite('/amc/betweendates', { from, to, ...removeEmptyFields({ category_uuid }) }),
  getAllContractCategories: () => bySite('/category/contract'),

  // Stock
  getAllWarehouses: () => bySociety('/warehouse/societyId'),
  getAllItemCategories: () => bySite('/category/item/siteid'),
  getAllInventoryItems: () => bySociety('/items/available'),
  getAvailableItem: () => bySociety('/items/available'),
  getUnderThresholdItem: () => bySociety('/items/under/threshold'),
  getAboveMaxStockItem: () => bySociety('/items/above/stock'),
  getOutOfStockItem: () => bySociety('/items/out/stock'),
  getItemsAvailailityCount: () => bySociety('/item/availability/count'),
  getItemStatus: (warehouse_id: Id) => bySociety('/item/availability/count/warehouse', { warehouse_id }),
  getItemDistriution: (warehouse_id?: Id) => bySociety('/item/distribution', removeEmptyFields({ warehouse_id })),
  getMostActiveItem: (per_page: Id) => bySociety('/item/most/active', { page_no: 1, per_page }),
  getItemExpiryCount: (from: string, to: string, warehouse_id: Id) =>
    bySociety('/items/expiry/count/warehouse', { warehouse_id, from, to }),
  getProcurementChart: (warehouse_uuid?: string, category_uuid?: string) =>
    bySociety('/inventorysummary', removeEmptyFields({ warehouse_uuid, category_uuid })),
  getItemTxn,
  /** The one call that goes without the header. */
  getItemWithAllDetails: (site_id: Id, per_page: Id, page_no: Id) =>
    DataService.getMethod(`${DataService.getVantixURL()}/item/all/detail`, { site_id, per_page, page_no }),
}
