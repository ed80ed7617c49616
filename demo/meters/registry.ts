import { parseAmount } from '@/common/format/money'
import { stringifyFields } from '../core/crudHandlers'
import {
  csvReply,
  refusal,
  acceptSheetImport,
  success,
  type Handler,
  type AnyRecord,
  type Routes,
  type Site,
} from '../core/route'
import { dateInMonth, nextId, timestamp } from '../core/sampleHelpers'
import { lakeviewOnly } from '../core/perSite'
import { isFrozen } from '../settings/freezes'
import { CHANGE_TAG, recordReading, removeReading } from './readings'
import {
  CASE_UNITS,
  findMeter,
  getMeters,
  withMeter,
  getReadingsOfMeter,
  SOCIETY_PATH,
  getRequestedMeterType,
  UNIT_PATH,
  vendorSites,
  type StoredMeter,
} from './store'

/** A meter that was replaced. `readings` contains the ids of the two readings that were added by the replacement. */
type MeterChange = AnyRecord & { id: number; meter_id: number; readings: number[]; deleted?: boolean }

/** The newest replacement comes first. */
const getMeterChanges = lakeviewOnly((site): MeterChange[] => {
  const { id: meter_id, unit_no } = findMeter(site, CASE_UNITS.twoMeters, 0)!
  return [-14, -30, -32].map((monthOffset, n) => ({
    id: 3 - n,
    meter_id,
    unit_no,
    meter_no: `EM${61_200 - n * 310}`,
    grid_start: '0.00',
    dg_start: '0.00',
    grid_end: `${3105 - n * 900}.40`,
    dg_end: n ? null : '88.50',
    meter_change_date: dateInMonth(monthOffset),
    reading_start_date: dateInMonth(monthOffset - 16),
    readings: [],
    deleted: n === 2,
  }))
})

/** The fields that change when a meter is replaced. */
const pickMeterFields = ({ meter_no, grid_start, dg_start, ahu_start, reading_start_date }: AnyRecord) => ({
  meter_no,
  grid_start,
  dg_start,
  ahu_start,
  reading_start_date,
  updated_at: timestamp(),
})

const parseMeterFields = (body: AnyRecord) => {
  const { site_code, tp_uid, data, m_status } = body
  return { ...pickMeterFields(body), site_code, tp_uid, data, m_status }
}

const isNumberInUse = (site: Site, number: unknown, exceptMeter?: StoredMeter) =>
  Boolean(number) && getMeters(site).some((meter) => meter !== exceptMeter && meter.meter_no === number)

const getMeterDetails = withMeter((meter, _, site) => {
  const { date_time, grid, dg } = getReadingsOfMeter(site, meter).at(-1) ?? {}
  return success({ ...stringifyFields(meter, ['data']), date_time, grid, dg })
})

const addMeter: Handler = (call, site) => {
  const [unit_no, meter_type] = [call.params.unit!, getRequestedMeterType(call)]
  if (findMeter(site, unit_no, meter_type)) return { status: 'error', data: { unit_no, error: 'ERMTRAD01' } }
  if (isNumberInUse(site, call.body.meter_no)) return refusal('ERMTRCH01')
  const status = call.body.site_code ? 'UP' : null
  getMeters(site).push({
    id: nextId(getMeters(site)),
    society_id: site.societyId,
    unit_no,
    meter_type,
    status,
    ...parseMeterFields(call.body),
  })
  return success(undefined, 'Meter added.')
}

const updateMeter = withMeter((meter, { body }, site) => {
  if (isNumberInUse(site, body.meter_no, meter)) return refusal('ERMTRCH01')
  Object.assign(meter, parseMeterFields(body))
  return success(undefined, 'Meter updated.')
})

const replaceMeter = withMeter((meter, { body }, site) => {
  const { grid_end, dg_end, meter_changed_date: meter_change_date } = body
  if (isNumberInUse(site, body.meter_no)) return refusal('ERMTRCH01')
  if (isFrozen(site, 'READING', meter_change_date)) return refusal('ERMTRRD14')
  if (parseAmount(grid_end) < parseAmount(meter.grid_start)) return refusal('ERMTRCH03')
  if (parseAmount(dg_end) < parseAmount(meter.dg_start)) return refusal('ERMTRCH04')
  const addChangeReading = (date_time: string, grid: number, dg: number) =>
    recordReading(site, meter, { date_time, grid: parseAmount(grid), dg: parseAmount(dg), tag: CHANGE_TAG })
  const readings = [
    addChangeReading(`${meter_change_date} 12:00:00`, grid_end, dg_end),
    addChangeReading(`${body.reading_start_date} 12:00:01`, body.grid_start, body.dg_start),
  ]
  const oldMeter = { ...pickMeterFields(meter), unit_no: meter.unit_no, grid_end, dg_end, meter_change_date }
  getMeterChanges(site).unshift({ ...oldMeter, id: nextId(getMeterChanges(site)), meter_id: meter.id, readings })
  Object.assign(meter, pickMeterFields(body))
  return success(undefined, 'Meter changed.')
})

const createChangeListHandler = (isDeleted: boolean) =>
  withMeter(({ id }, _, site) =>
    success(getMeterChanges(site).filter(({ meter_id, deleted }) => meter_id === id && Boolean(deleted) === isDeleted)),
  )

const undoChange: Handler = ({ params }, site) => {
  const change = getMeterChanges(site).find(({ id, deleted }) => id === Number(params.id) && !deleted)
  if (!change) return refusal('There is no such meter change.')
  if (isFrozen(site, 'READING', change.meter_change_date)) return refusal('ERMTRRD14')
  change.deleted = true
  for (const id of change.readings) removeReading(site, id)
  Object.assign(
    getMeters(site).find(({ id }) => id === change.meter_id)!,
    pickMeterFields(change),
  )
  return success(undefined, 'The meter change has been deleted.')
}

const updateMeterSetting: Handler = ({ body }, site) => {
  const meters = getMeters(site).filter(({ unit_no }) => unit_no.startsWith(body.unit_like))
  if (!meters.length) return refusal(`Tower ${body.unit_like} has no meters.`)
  for (const meter of meters) meter.data = { ...meter.data, [body.key]: body.val }
  return success(undefined, `The setting of ${meters.length} meters has been changed.`)
}

const exportMeters: Handler = (call, site) =>
  csvReply(
    getMeters(site)
      .filter(({ meter_type }) => meter_type === getRequestedMeterType(call))
      .map(({ unit_no, meter_no, site_code }) => ({ Unit: unit_no, Meter: meter_no, Site: site_code })),
  )

export const meterRegistryRoutes: Routes = {
  [`GET ${UNIT_PATH}/meter`]: getMeterDetails,
  [`POST ${UNIT_PATH}/addmeter`]: addMeter,
  [`POST ${UNIT_PATH}/updatemeter`]: updateMeter,
  [`POST ${UNIT_PATH}/changemeter`]: replaceMeter,
  [`GET ${UNIT_PATH}/changedmeters`]: createChangeListHandler(false),
  [`GET ${UNIT_PATH}/meterhistory/deleted`]: createChangeListHandler(true),
  [`DELETE ${SOCIETY_PATH}/meterhistory/:id`]: undoChange,
  [`GET ${SOCIETY_PATH}/getsitecode`]: (_, site) => success(JSON.stringify(vendorSites(site))),
  [`GET ${SOCIETY_PATH}/exportmeters`]: exportMeters,
  [`POST ${SOCIETY_PATH}/changebulkmetersetting`]: updateMeterSetting,
  [`POST ${SOCIETY_PATH}/importMeters`]: acceptSheetImport(),
  [`POST ${SOCIETY_PATH}/importchangemeter`]: acceptSheetImport([
    'Row 2, B-102: ::ERMTRCH06',
    'Row 5: the date is missing.',
  ]),
}
