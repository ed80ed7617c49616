import { DataService } from '@/common/http/DataService'
import { getWithHeader, getOwnSiteId } from './AuthService'

/** The meters stamp their readings with the site's clock as if it were UTC, and a period counts from its first second. */
const readingTime = (dateTime: string) => Date.parse(`${dateTime.replace(' ', 'T')}Z`) + 1000

/** `from` and `to` are "YYYY-MM-DD HH:mm:ss". "dd" groups by day and "HH" by hour; `group` is like "min:consumption,…". */
const consumption =
  (path: string, timeField: string) =>
  (from: string, to: string, format: 'dd' | 'HH', group: string, device?: string | number) =>
    getWithHeader(DataService.getIotURL() + path, {
      site: getOwnSiteId(),
      _group_by: `${timeField},date,${format}`,
      _group_by_agg: group,
      device: device || undefined,
      from: readingTime(from),
      to: readingTime(to),
    })

export const IotService = {
  getElectricityConsumptionChart: consumption('/readings', 'Start Time'),
  getWaterConsumptionChart: consumption('/waterreadings', 'time'),
}
