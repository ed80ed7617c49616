import { withQuery } from '@/common/http/address'
import { formatToMinute, type DateValue } from '@/common/format/dates'
import { deleteCall, get, maintenanceService, post, put } from './maintenanceService'
import { only, whenSet } from './shapes'

/** A point of a device's time series, with one value for each field id. */
export interface DataPoint {
  _ID: string
  /** Milliseconds since 1970. */
  at: string
  /** Its source: "M" when it was entered by hand. */
  tp?: string
  /** The id of the user who made it. */
  by?: string
  /** JSON text that may hold the `formula` that the value came from. */
  rm?: string
  [fieldId: string]: string | undefined
}

export interface SeriesQuery {
  type: string
  device?: number
  /** Field ids. */
  fields?: readonly (number | string)[]
  from?: DateValue
  to?: DateValue
  /** A number of points, or "ALL". */
  limit?: number | string
  page?: number
}

/** `success` is the number of points that a write has reached. */
export type Stored = { success?: number }

type Points = { type: string; device: number; data: Partial<DataPoint>[] }
type PointIds = { type: string; ids: readonly string[] }

const DATA = 'v1/site/{site}/iot/data'

function seriesQuery({ fields, from, to, ...rest }: SeriesQuery) {
  const query = { ...rest, fields: fields?.join(), from: formatToMinute(from), to: formatToMinute(to) }
  return whenSet('device', 'fields', 'from', 'to', 'limit', 'page')(query)
}

const ofDevice = ({ device, type }: Points) => withQuery(DATA, { device, type })
const ofIds = ({ ids, type }: PointIds) => withQuery(DATA, { ids: ids.join(), type })

export const PPMIotService = maintenanceService({
  getData: get<DataPoint[], SeriesQuery>(DATA, seriesQuery),
  addDatas: post<Stored, Points>(ofDevice, only('data')),
  updateDatas: put<Stored, Points>(ofDevice, only('data')),
  deleteDatas: deleteCall<Stored, PointIds>(ofIds, only()),
})
