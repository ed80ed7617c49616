import { formatDate } from '@/common/format/dates'
import { parseAmount, roundAmount, sumAmounts } from '@/common/format/money'
import { chargesOf } from '../books/charges'
import { asText } from '../books/draftBill'
import { booksOf } from '../books/history'
import { ELECTRICITY } from '../books/plans'
import { readingsOf, type Reading } from '../books/readings'
import { isDayBetween } from '../core/records'
import {
  csvReply,
  pagedReply,
  refusal,
  sheetImport,
  success,
  type Call,
  type Handler,
  type Routes,
  type Site,
} from '../core/route'
import { nextId, timestamp } from '../core/sample'
import { powerReadingsOf } from '../logs/meters'
import { settingsOf } from '../settings/documents'
import { isFrozen } from '../settings/freezes'
import { findMeter, metersOf, ofMeter, readingsOfMeter, SOCIETY, typeAsked, UNIT, type StoredMeter } from './store'

export const CHANGE_TAG = 'METER_CHANGE_READING'

/** What the sample's households have topped their meters up to, at the beginning of each month. */
const CREDIT = 3000

/** The newest first. Nothing was used between an old meter's last reading and the new one's first. */
export function listedReadings(site: Site, meter: StoredMeter) {
  const rateOf = (basis: string) =>
    parseAmount(chargesOf(site).find(({ unit_column }) => unit_column === basis)?.charge)
  const [gridRate, dgRate] = [rateOf('GRID'), rateOf('DG')]
  let left = CREDIT
  const listed = readingsOfMeter(site, meter).map((reading, at, all) => {
    const before = all[at - 1]
    const used = (key: 'grid' | 'dg') =>
      before && !(before.tag && reading.tag) ? asText(sumAmounts([reading[key], -before[key]])) : null
    const cost = roundAmount(parseAmount(used('grid')) * gridRate + parseAmount(used('dg')) * dgRate)
    left = sumAmounts([reading.created_at ? left : CREDIT, -cost])
    return {
      ...reading,
      ...(meter.tp_uid && { balance: asText(left), cam_balance: null }),
      grid: asText(reading.grid),
      dg: asText(reading.dg),
      consumption_grid: used('grid'),
      consumption_dg: used('dg'),
      prev_date_time: before?.date_time ?? null,
      created_at: reading.created_at ?? reading.date_time,
    }
  })
  return listed.reverse()
}

const isBilled = (site: Site, unit_no: string, day: string) =>
  booksOf(site).bills.some(
    (bill) => bill.flat_no === unit_no && bill.bill_type === ELECTRICITY && bill.bill_date >= day,
  )

type NewReading = Pick<Reading, 'date_time' | 'grid' | 'dg'>

/** The code of the first rule that a new reading breaks. */
function faultOf(site: Site, meter: StoredMeter, { date_time, grid, dg }: NewReading): string | undefined {
  const all = readingsOfMeter(site, meter)
  const day = date_time.slice(0, 10)
  const before = all.findLast((other) => other.date_time < date_time)
  const after = all.find((other) => other.date_time > date_time)
  const limits = settingsOf(site).meter
  const rules = {
    ERMTRRD11: day < String(meter.reading_start_date),
    ERMTRRD14: isFrozen(site, 'READING', day),
    ERMTRRD02: all.some((other) => other.date_time.startsWith(day)),
    ERMTRRD15: !meter.meter_type && isBilled(site, meter.unit_no, day),
    ERMTRRD08: before && grid < before.grid,
    ERMTRRD07: before && dg < before.dg,
    ERMTRRD03: grid < parseAmount(meter.grid_start) || dg < parseAmount(meter.dg_start),
    ERMTRRD10: after && grid > after.grid,
    ERMTRRD09: after && dg > after.dg,
    ERMTRRD17: before && grid - before.grid > (Number(limits.max_grid_consumption) || Infinity),
    ERMTRRD16: before && dg - before.dg > (Number(limits.max_dg_consumption) || Infinity),
  }
  return Object.entries(rules).find(([, isBroken]) => isBroken)?.[0]
}

export function recordReading(site: Site, { unit_no, meter_type }: StoredMeter, given: NewReading & Partial<Reading>) {
  const id = nextId(readingsOf(site))
  readingsOf(site).push({ id, unit_no, METER_NO_TYPE: meter_type, created_at: timestamp(), ...given })
  return id
}

export const removeReading = (site: Site, id: number) =>
  readingsOf(site).splice(
    readingsOf(site).findIndex((reading) => reading.id === id),
    1,
  )

const addReading = ofMeter((meter, { body }, site) => {
  const reading = { date_time: `${body.date_time} 00:00:00`, grid: parseAmount(body.grid), dg: parseAmount(body.dg) }
  const code = faultOf(site, meter, reading)
  return code ? refusal(code) : success({ id: recordReading(site, meter, reading) }, 'Reading added.')
})

const deleteReading = ofMeter((meter, _, site) => {
  const last = readingsOfMeter(site, meter).at(-1)
  if (!last) return refusal('ERMTRRD04')
  if (isFrozen(site, 'READING', last.date_time)) return refusal('ERMTRRD14')
  if (last.tag) return refusal('The latest reading belongs to a meter change.')
  if (!meter.meter_type && isBilled(site, meter.unit_no, last.date_time.slice(0, 10))) return refusal('ERMTRRD15')
  removeReading(site, last.id)
  return success(undefined, 'Reading deleted.')
})

const readingsLike = (site: Site, call: Call, start = '', from?: string, to?: string) =>
  metersOf(site)
    .filter(({ unit_no, meter_type }) => unit_no.startsWith(start.toUpperCase()) && meter_type === typeAsked(call))
    .flatMap((meter) => listedReadings(site, meter))
    .filter(({ date_time }) => isDayBetween(date_time, from, to))

/** A unit without a meter has no readings. */
const ofUnit: Handler = (call, site) => {
  const meter = findMeter(site, call.params.unit, typeAsked(call))
  return pagedReply(meter ? listedReadings(site, meter) : [], call)
}

const search: Handler = (call, site) =>
  pagedReply(readingsLike(site, call, call.params.start, call.query.fromDate, call.query.toDate), call)

const exported: Handler = (call, site) =>
  csvReply(
    readingsLike(site, call, call.query.unit_like, call.query.from, call.query.to).map((reading) => ({
      Unit: reading.unit_no,
      Date: reading.date_time,
      Grid: reading.grid,
      DG: reading.dg,
    })),
  )

/** The assets' readings are those of the maintenance side's log books. */
const ofAssets: Handler = (call, site) => {
  const { resource_no, from_date, to_date } = call.query
  const [asset = site.graph.getByName('ASSET', 'Diesel generator')] = site.graph.findAll('ASSET', { _ID: Number(resource_no) })
  const readings = powerReadingsOf(site, asset._ID).map((row) => ({
    ...row,
    unit_no: asset.Name,
    date_time: String(row.date_time),
  }))
  return pagedReply(
    readings.filter(({ date_time }) => isDayBetween(date_time, from_date, to_date)),
    call,
  )
}

const lastReading = (live: boolean) =>
  ofMeter((meter, _, site) => {
    const [last] = listedReadings(site, meter)
    if (live && !meter.tp_uid) return refusal('This meter is not online.')
    return last ? success(live ? { ...last, date_time: timestamp() } : last) : refusal('No reading has been taken yet.')
  })

const consumption = ofMeter((meter, _, site) =>
  success(
    listedReadings(site, meter)
      .filter((row) => row.consumption_grid)
      .map((row) => ({ date_time: formatDate(row.date_time), grid: row.consumption_grid, dg: row.consumption_dg }))
      .reverse(),
  ),
)

export const unitReadingRoutes: Routes = {
  [`GET ${UNIT}/readings`]: ofUnit,
  [`GET ${UNIT}/reading`]: lastReading(false),
  [`GET ${UNIT}/livereading`]: lastReading(true),
  [`GET ${UNIT}/consumption`]: consumption,
  [`POST ${UNIT}/addreading`]: addReading,
  [`POST ${UNIT}/deletereading`]: deleteReading,
  [`GET ${SOCIETY}/unitlike/:start`]: search,
  [`GET ${SOCIETY}/unitlike/:start/readingsDate`]: search,
  [`GET ${SOCIETY}/meterresource/readings`]: ofAssets,
  [`GET ${SOCIETY}/unitsreadingsfortwodates`]: exported,
  [`GET ${SOCIETY}/exportreadingascolumn`]: exported,
  'POST main/importReadings': sheetImport(),
}
