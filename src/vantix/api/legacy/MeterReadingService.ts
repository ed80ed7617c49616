import { withQuery, type Query } from '@/common/http/address'
import type { Paging } from '@/vantix/records/node'
import { get, maintenanceService, post, row } from '../maintenanceService'
import { createFieldRemover } from '../shapes'

type Meter = { asset_id: number; item_id: number }
type Dates = { fromDate: string; toDate: string }

/** Type 1 exports a page, any other the readings between two dates. */
type Export = Meter & { exportType: number } & Partial<Paging & Dates>

const pageOrDates = (given: Export) =>
  (given.exportType === 1 ? createFieldRemover('fromDate', 'toDate') : createFieldRemover('page_no', 'per_page'))(given)

const addressOf = (address: string, query: object) => withQuery(address, query as Query)

// prettier-ignore
export const MeterReadingService = maintenanceService({
  getReadings: get<unknown[], Paging & { unit_no: string }>('v1/society/{site}/getreadings', 'meter_session'),
  getReadingBetweenDates: get<unknown[], Meter & Dates>('v1/society/{site}/getreadingsdieselsdate', 'meter_session'),
  getReadingAndDiesel: get<unknown, Meter>('v1/society/{site}/getlastreading', 'meter_session'),
  getsearchReadingAndDiesel: get<unknown[], Meter & Paging>('v1/society/{site}/getreadingsanddiesels', 'meter_session'),
  addReading: post<unknown, object>('v1/society/{site}/addreading', 'meter_session'),
  updateReading: post<unknown, object>('v1/society/{site}/updatereading', 'meter_session'),
  addReadingandDiesel: post<unknown, object>('v1/society/{site}/addreadinganddiesel', 'meter_session'),
  updateReadingandDiesel: post<unknown, object>('v1/society/{site}/updatereadinganddiesel', 'meter_session'),
  /** Sends nothing. The misspelt path is the service's. */
  getReadingExportUrl: row<Export, string>('v1/society/{site}/exportredingsanddiesels', [pageOrDates, 'meter_session'], addressOf),
})
