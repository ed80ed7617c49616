import { parseAmount } from '@/common/format/money'
import { stringifyFields } from '../core/collection'
import { csvReply, refusal, sheetImport, success, type Handler, type AnyRecord, type Routes, type Site } from '../core/route'
import { dateInMonth, nextId, timestamp } from '../core/sample'
import { lakeviewOnly } from '../core/share'
import { isFrozen } from '../settings/freezes'
import { CHANGE_TAG, recordReading, removeReading } from './readings'
import {
  CASES,
  findMeter,
  metersOf,
  ofMeter,
  readingsOfMeter,
  SOCIETY,
  typeAsked,
  UNIT,
  vendorSites,
  type StoredMeter,
} from './store'

/** A meter that was replaced, with the two readings that the change wrote. */
type Change = AnyRecord & { id: number; meter_id: number; readings: number[]; deleted?: boolean }

/** The newest first. */
const changesOf = lakeviewOnly((site): Change[] => {
  const { id: meter_id, unit_no } = findMeter(site, CASES.twoMeters, 0)!
  return [-14, -30, -32].map((month, n) => ({
    id: 3 - n,
    meter_id,
    unit_no,
    meter_no: `EM${61_200 - n * 310}`,
    grid_start: '0.00',
    dg_start: '0.00',
    grid_end: `${3105 - n * 900}.40`,
    dg_end: n ? null : '88.50',
    meter_change_date: dateInMonth(month),
    reading_start_date: dateInMonth(month - 16),
    readings: [],
    deleted: n === 2,
  }))
})

/** What a new meter brings when it replaces another. */
const ownFields = ({ meter_no, grid_start, dg_start, ahu_start, reading_start_date }: AnyRecord) => ({
  meter_no,
  grid_start,
  dg_start,
  ahu_start,
  reading_start_date,
  updated_at: timestamp(),
})

const savedFields = (body: AnyRecord) => {
  const { site_code, tp_uid, data, m_status } = body
  return { ...ownFields(body), site_code, tp_uid, data, m_status }
}

const isTaken = (site: Site, number: unknown, by?: StoredMeter) =>
  Boolean(number) && metersOf(site).some((meter) => meter !== by && meter.meter_no === number)

const show = ofMeter((meter, _, site) => {
  const { date_time, grid, dg } = readingsOfMeter(site, meter).at(-1) ?? {}
  return success({ ...stringifyFields(meter, ['data']), date_time, grid, dg })
})

const add: Handler = (call, site) => {
  const [unit_no, meter_type] = [call.params.unit!, typeAsked(call)]
  if (findMeter(site, unit_no, meter_type)) return { status: 'error', data: { unit_no, error: 'ERMTRAD01' } }
  if (isTaken(site, call.body.meter_no)) return refusal('ERMTRCH01')
  const status = call.body.site_code ? 'UP' : null
  metersOf(site).push({
    id: nextId(metersOf(site)),
    society_id: site.societyId,
    unit_no,
    meter_type,
    status,
    ...savedFields(call.body),
  })
  return success(undefined, 'Meter added.')
}

const update = ofMeter((meter, { body }, site) => {
  if (isTaken(site, body.meter_no, meter)) return refusal('ERMTRCH01')
  Object.assign(meter, savedFields(body))
  return success(undefined, 'Meter updated.')
})

const change = ofMeter((meter, { body }, site) => {
  const { grid_end, dg_end, meter_changed_date: meter_change_date } = body
  if (isTaken(site, body.meter_no)) return refusal('ERMTRCH01')
  if (isFrozen(site, 'READING', meter_change_date)) return refusal('ERMTRRD14')
  if (parseAmount(grid_end) < parseAmount(meter.grid_start)) return refusal('ERMTRCH03')
  if (parseAmount(dg_end) < parseAmount(meter.dg_start)) return refusal('ERMTRCH04')
  const write = (date_time: string, grid: number, dg: number) =>
    recordReading(site, meter, { date_time, grid: parseAmount(grid), dg: parseAmount(dg), tag: CHANGE_TAG })
  const readings = [
    write(`${meter_change_date} 12:00:00`, grid_end, dg_end),
    write(`${body.reading_start_date} 12:00:01`, body.grid_start, body.dg_start),
  ]
  const old = { ...ownFields(meter), unit_no: meter.unit_no, grid_end, dg_end, meter_change_date }
  changesOf(site).unshift({ ...old, id: nextId(changesOf(site)), meter_id: meter.id, readings })
  Object.assign(meter, ownFields(body))
  return success(undefined, 'Meter changed.')
})

const history = (isDeleted: boolean) =>
  ofMeter(({ id }, _, site) =>
    success(changesOf(site).filter(({ meter_id, deleted }) => meter_id === id && Boolean(deleted) === isDeleted)),
  )

const undoChange: Handler = ({ params }, site) => {
  const change = changesOf(site).find(({ id, deleted }) => id === Number(params.id) && !deleted)
  if (!change) return refusal('There is no such meter change.')
  if (isFrozen(site, 'READING', change.meter_change_date)) return refusal('ERMTRRD14')
  change.deleted = true
  for (const id of change.readings) removeReading(site, id)
  Object.assign(
    metersOf(site).find(({ id }) => id === change.meter_id)!,
    ownFields(change),
  )
  return success(undefined, 'The meter change has been deleted.')
}

const changeSetting: Handler = ({ body }, site) => {
  const meters = metersOf(site).filter(({ unit_no }) => unit_no.startsWith(body.unit_like))
  if (!meters.length) return refusal(`Tower ${body.unit_like} has no meters.`)
  for (const meter of meters) meter.data = { ...meter.data, [body.key]: body.val }
  return success(undefined, `The setting of ${meters.length} meters has been changed.`)
}

const exported: Handler = (call, site) =>
  csvReply(
    metersOf(site)
      .filter(({ meter_type }) => meter_type === typeAsked(call))
      .map(({ unit_no, meter_no, site_code }) => ({ Unit: unit_no, Meter: meter_no, Site: site_code })),
  )

export const meterRegistryRoutes: Routes = {
  [`GET ${UNIT}/meter`]: show,
  [`POST ${UNIT}/addmeter`]: add,
  [`POST ${UNIT}/updatemeter`]: update,
  [`POST ${UNIT}/changemeter`]: change,
  [`GET ${UNIT}/changedmeters`]: history(false),
  [`GET ${UNIT}/meterhistory/deleted`]: history(true),
  [`DELETE ${SOCIETY}/meterhistory/:id`]: undoChange,
  [`GET ${SOCIETY}/getsitecode`]: (_, site) => success(JSON.stringify(vendorSites(site))),
  [`GET ${SOCIETY}/exportmeters`]: exported,
  [`POST ${SOCIETY}/changebulkmetersetting`]: changeSetting,
  [`POST ${SOCIETY}/importMeters`]: sheetImport(),
  [`POST ${SOCIETY}/importchangemeter`]: sheetImport(['Row 2, B-102: ::ERMTRCH06', 'Row 5: the date is missing.']),
}
