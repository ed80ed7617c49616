// A log book is a form whose `data` says where its entries go: to the meter service, or to the IoT service.
import { formatDate, toDate, type When } from '@/common/format/dates'
import { isServiceAddress } from '@/common/http/address'
import { activeSiteId } from '../api/AuthService'
import { getUrl } from '../frame/UtilService'
import type { PPMForm } from '../records/form'

export type Entry = Record<string, unknown>

/** The addresses are templates: see `bookAddress`. */
export interface MeterBook {
  config?: MeterConfig['data']
  config_api: { get: string }
  api: { get_last?: string; save?: string }
}

/** How a meter book is set up for one object. */
export interface MeterConfig {
  unit_no: string | number
  data?: { reading_type?: string }
}

export const meterBookOf = ({ data }: PPMForm) => (data?.config_api ? (data as unknown as MeterBook) : undefined)

/** Undefined for an address outside the services: the session would travel to it. */
export function bookAddress(template: string | undefined, UNIT: string | number): string | undefined {
  const address = template && getUrl(template, { UNIT, SOCIETYID: activeSiteId() ?? '' })
  return address && isServiceAddress(address) ? address : undefined
}

export const emptyEntry = ({ fields }: PPMForm): Entry => ({
  ...Object.fromEntries(fields.filter((field) => field.is_system).map((field) => [field.col_name, ''])),
  date_time: formatDate(new Date(), 'YYYY-MM-DD HH:mm:00'),
})

/** An entry as it travels. The meter service takes local times, the IoT service milliseconds. */
export function prepared(entry: Entry, form: PPMForm): Entry {
  const timeOf = (when: When) =>
    meterBookOf(form) ? formatDate(when, 'YYYY-MM-DD HH:mm:ss') : String(toDate(when)?.getTime() ?? '')
  const values = form.fields.map(({ col_name, type }) => {
    const value = entry[col_name] ?? ''
    if (type === 'date' || type === 'datetime') return [col_name, timeOf(value as When)]
    return [col_name, type === 'number' ? String(value) : value]
  })
  return { ...entry, ...Object.fromEntries(values) }
}
