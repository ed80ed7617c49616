// A log book is a form. Its `data` describes the service that stores the entries: the meter service or the IoT service.
import { formatDate, toDate, formatToMinute, type DateValue } from '@/common/format/dates'
import { parseJsonObject } from '@/common/format/parseJson'
import { isServiceAddress } from '@/common/http/address'
import { getActiveSiteId } from '../api/AuthService'
import { getUrl } from '../frame/UtilService'
import type { PPMForm } from '../records/form'

export type LogEntry = Record<string, unknown>

/** How a log book uses the meter service. `getMeterServiceAddress` fills in the placeholders in the addresses. */
export interface MeterServiceOptions {
  /** The initial settings of a new configuration. */
  config?: MeterSettings
  config_api: Partial<Record<'get' | 'save' | 'update', string>>
  api?: Partial<Record<'get' | 'get_last' | 'save' | 'update' | 'delete' | 'change' | 'export', string>>
}

/** The settings of a meter by name, such as `reading_type`, or `unit_no` for the flat to which the readings belong. */
export type MeterSettings = Record<string, string | number | null | undefined>

/** The configuration of the meter of one record, such as an asset. It has no `id` until it is saved. */
export interface MeterConfig {
  id?: number
  unit_no?: string | number
  meter_no?: string
  reading_start_date?: string
  /** What the meter showed at the start, for the grid and for the diesel generator (DG). */
  grid_start?: number | string
  dg_start?: number | string
  data?: MeterSettings
}

export const createMeterConfig = (book: MeterServiceOptions, storedConfig?: MeterConfig): MeterConfig => ({
  ...storedConfig,
  data: { ...book.config, ...parseJsonObject<MeterSettings>(storedConfig?.data) },
})

export const isWaterMeter = (config?: MeterConfig) => config?.data?.reading_type === 'water'

export const getMeterServiceOptions = ({ data }: PPMForm) =>
  data?.config_api ? (data as unknown as MeterServiceOptions) : undefined

/** Returns undefined for an address outside our services, because the request would send the session there. */
export function getMeterServiceAddress(template: string | undefined, UNIT: string | number): string | undefined {
  const address = template && getUrl(template, { UNIT, SOCIETYID: getActiveSiteId() ?? '' })
  return address && isServiceAddress(address) ? address : undefined
}

export const createNewEntry = ({ fields }: PPMForm): LogEntry => ({
  ...Object.fromEntries(fields.filter((field) => field.is_system).map((field) => [field.col_name, ''])),
  date_time: formatToMinute(new Date()),
})

/** Creates the request body of an entry. The meter service expects local times, the IoT service milliseconds. */
export function createEntryBody(entry: LogEntry, form: PPMForm): LogEntry {
  const formatEntryTime = (time: DateValue) =>
    getMeterServiceOptions(form) ? formatDate(time, 'YYYY-MM-DD HH:mm:ss') : String(toDate(time)?.getTime() ?? '')
  const values = form.fields.map(({ col_name, type }) => {
    const value = entry[col_name] ?? ''
    if (type === 'date' || type === 'datetime') return [col_name, formatEntryTime(value as DateValue)]
    return [col_name, type === 'number' ? String(value) : value]
  })
  return { ...entry, ...Object.fromEntries(values) }
}
