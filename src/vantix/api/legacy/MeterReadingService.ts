import { withQuery, type Query } from '@/common/http/address'
import type { Paging } from '@/vantix/records/node'
import { get, createMaintenanceService, post, defineRequest } from '../createService'
import { omitFields } from '../inputSteps'

type Meter = { asset_id: number; item_id: number }
type Dates = { fromDate: string; toDate: string }

/** `exportType` 1 exports one page. Any other type exports the readings between two dates. */
type ExportQuery = Meter & { exportType: number } & Partial<Paging & Dates>

const toExportQuery = (query: ExportQuery) =>
  (query.exportType === 1 ? omitFields('fromDate', 'toDate') : omitFields('page_no', 'per_page'))(query)

const getExportUrl = (address: string, query: object) => withQuery(address, query as Query)

// prettier-ignore
export const MeterReadingService = createMaintenanceService({
  getReadings: get<unknown[], Paging & { unit_no: string }>('v1/society/{site}/getreadings', 'meter_session'),
  getReadingBetweenDates: get<unknown[], Meter & Dates>('v1/society/{site}/getreadingsdieselsdate', 'meter_session'),
  getReadingAndDiesel: get<unknown, Meter>('v1/society/{site}/getlastreading', 'meter_session'),
  getsearchReadingAndDiesel: get<unknown[], Meter & Paging>('v1/society/{site}/getreadingsanddiesels', 'meter_session'),
  addReading: post<unknown, object>('v1/society/{site}/addreading', 'meter_session'),
  updateReading: post<unknown, object>('v1/society/{site}/updatereading', 'meter_session'),
  addReadingandDiesel: post<unknown, object>('v1/society/{site}/addreadinganddiesel', 'meter_session'),
  updateReadingandDiesel: post<unknown, object>('v1/society/{site}/updatereadinganddiesel', 'meter_session'),
  /** Returns the address without sending a request. The spelling mistake in the path is the service's. */
  getReadingExportUrl: defineRequest<ExportQuery, string>('v1/society/{site}/exportredingsanddiesels', [toExportQuery, 'meter_session'], getExportUrl),
})
