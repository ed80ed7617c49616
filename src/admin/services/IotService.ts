import { DataService } from '@/common/http/DataService'
import { requestWithSessionHeader, getOwnSiteId } from './AuthService'

/**
 * Converts the start or end of a period. The meters store the site's local time as if it were UTC. One second is added,
 * so that a reading at exactly midnight belongs to the day that has ended.
 */
const toMeterTime = (dateTime: string) => Date.parse(`${dateTime.replace(' ', 'T')}Z`) + 1000

/**
 * `from` and `to` are "YYYY-MM-DD HH:mm:ss". "dd" groups by day and "HH" by hour. `aggregation` lists functions (min,
 * max, avg, sum) and their fields, such as "min:consumption,max:consumption".
 */
const createConsumptionLoader =
  (path: string, timeField: string) =>
  (from: string, to: string, groupBy: 'dd' | 'HH', aggregation: string, device?: string | number) =>
    requestWithSessionHeader(DataService.getIotURL() + path, {
      site: getOwnSiteId(),
      _group_by: `${timeField},date,${groupBy}`,
      _group_by_agg: aggregation,
      device: device || undefined,
      from: toMeterTime(from),
      to: toMeterTime(to),
    })

export const IotService = {
  getElectricityConsumptionChart: createConsumptionLoader('/readings', 'Start Time'),
  getWaterConsumptionChart: createConsumptionLoader('/waterreadings', 'time'),
}
