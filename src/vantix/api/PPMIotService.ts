import { withQuery } from '@/common/http/address'
import { formatDate, type When } from '@/common/format/dates'
import { del, get, maintenanceService, post, put } from './maintenanceService'
import { only, whenSet } from './shapes'

/** A point of a device's time series, with one value for each field id. */
export interface DataPoint {
  _ID: string
  /** Milliseconds since 1970. */
  at: string
  /** Its source: "M" when it was entered by hand. */
  tp?: string
  /** JSON text that may hold the `formula` that the value came from. */
  rm?: string
  [fieldId: string]: string | undefined
}

export interface SeriesQuery {
  type: string
  device?: number
  /** Field ids. */
  fields?: readonly (number | string)[]
  from?: When
  to?: When
  limit?: number
  page?: number
}

type Points = { type: string; device: number; data: Partial<DataPoint>[] }
type PointIds = { type: string; ids: readonly string[] }

const DATA = 'v1/site/{site}/iot/data'

const toMinute = (when: When) => formatDate(when, 'YYYY-MM-DD HH:mm:00')

function seriesQuery({ fields, from, to, ...rest }: SeriesQuery) {
  const query = { ...rest, fields: fields?.join(), from: toMinute(from), to: toMinute(to) }
  return whenSet('device', 'fields', 'from', 'to', 'limit', 'page')(query)
}

const ofDevice = ({ device, type }: Points) => withQuery(DATA, { device, type })
const ofIds = ({ ids, type }: PointIds) => withQuery(DATA, { ids: ids.join(), type })

export const PPMIotService = maintenanceService({
  getData: get<DataPoint[], SeriesQuery>(DATA, seriesQuery),
  addDatas: post<unknown, Points>(ofDevice, only('data')),
  updateDatas: put<unknown, Points>(ofDevice, only('data')),
  /** `success` is the number of points deleted. */
  deleteDatas: del<{ success: number }, PointIds>(ofIds, only()),
})
