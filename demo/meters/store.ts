// The meters of the units, and the actions that were requested from the meter vendors. Readings are stored in
// books/readings.ts.
import type { Meter } from '@/admin/meters/meterRecord'
import type { MeterAction } from '@/admin/meters/remote/actionLog'
import { LAKEVIEW } from '../accounts/people'
import { getReadings } from '../books/readings'
import { refusal, type Call, type Handler, type AnyRecord, type Site } from '../core/route'
import { DAY, dateInMonth, HOUR, nextId, nthInCycle, timestamp, times } from '../core/sampleHelpers'
import { lakeviewOnly } from '../core/perSite'

export const SOCIETY_PATH = 'meter/v1/society/:society'
export const UNIT_PATH = `${SOCIETY_PATH}/unit/:unit`

/** The society's sites as the meter vendors list them. */
export const vendorSites = lakeviewOnly(() => [
  { site_name: 'Lakeview towers', site_code: 'LKV', service: 'RADIUS' },
  { site_name: 'Lakeview villas', site_code: 'LKVE', service: 'CAPITAL' },
  { site_name: null, site_code: 'LKVX', service: 'RADIUS' },
])

/** Units whose meters each show a special case. The meters of cluster E have three phases. */
export const CASE_UNITS = { twoMeters: 'B-101', outOfReach: 'B-103', cutOff: 'B-104', readByHand: 'B-105' }

export type StoredMeter = Meter & { id: number; meter_type: number }

function createSampleMeter(unit_no: string, meter_type: number, n: number): StoredMeter {
  const isVilla = unit_no.startsWith('E')
  const status = unit_no === CASE_UNITS.cutOff ? 'DOWN' : 'UP'
  const phases = (isVilla ? ['A', 'B', 'C'] : ['single']).map((phase) => [phase, { s: status, u: null }])
  const vendorFields = {
    site_code: isVilla ? 'LKVE' : 'LKV',
    tp_uid: `500${1200 + n}`,
    status,
    data: { multi_phase: Number(isVilla) },
    m_status: Object.fromEntries(phases),
  }
  return {
    id: n + 1,
    society_id: LAKEVIEW,
    unit_no,
    meter_type,
    meter_no: `EM${70_100 + n}`,
    grid_start: '1200.00',
    dg_start: '20.00',
    ahu_start: null,
    reading_start_date: dateInMonth(-14),
    updated_at: timestamp(-40 * DAY),
    ...(unit_no !== CASE_UNITS.readByHand && vendorFields),
  }
}

export const getMeters = lakeviewOnly((site) => {
  const units = [...new Set(getReadings(site).map(({ unit_no }) => unit_no))]
  return [
    ...units.map((unit, n) => createSampleMeter(unit, 0, n)),
    createSampleMeter(CASE_UNITS.twoMeters, 1, units.length),
  ]
})

export const getRequestedMeterType = ({ query }: Call) => Number(query.METER_NO_TYPE ?? 0)

export const findMeter = (site: Site, unit: unknown, type: unknown) =>
  getMeters(site).find(({ unit_no, meter_type }) => unit_no === unit && meter_type === Number(type))

/** The oldest first. */
export const getReadingsOfMeter = (site: Site, { unit_no, meter_type }: StoredMeter) =>
  getReadings(site)
    .filter((reading) => reading.unit_no === unit_no && reading.METER_NO_TYPE === meter_type)
    .sort((one, other) => one.date_time.localeCompare(other.date_time))

export type StoredAction = MeterAction & {
  /** The time at which the vendor will answer, in milliseconds. It is missing if the vendor has answered already. */
  answeredAt?: number
}

export const getMeterActions = lakeviewOnly((site): StoredAction[] =>
  times(14, (n) => {
    const status = nthInCycle(['completed', 'success', 'failed', 'completed', 'unknown', 'canceled'], n)
    const time = timestamp(-(n * 19 + 3) * HOUR)
    return {
      id: 14 - n,
      unit_no: nthInCycle(getMeters(site), n * 7 + 6).unit_no,
      meter_type: 0,
      action: nthInCycle(['POWERRESTORE', 'POWERCUT', 'METER_RECHARGE', 'POWERRESTORE', 'SEND_TOKEN'], n),
      status,
      request_id: `RQ${8814 - n}`,
      tp_remarks: { failed: 'Meter not reachable', completed: 'Done', success: 'Done' }[status] ?? null,
      phase: null,
      requested_at: time,
      created_at: time,
      updated_at: n % 4 ? time : null,
      requested_by: 1,
      attempts: String(1 + (n % 3)),
      dump: n % 2 ? null : { gateway: 'GW-2', signal: -71 - n },
    }
  }),
)

const VENDOR_DELAY_MS = 8000

export function requestAction(site: Site, meter: StoredMeter, action: string, otherFields: AnyRecord): void {
  const actions = getMeterActions(site)
  const id = nextId(actions)
  const { unit_no, meter_type } = meter
  const timeFields = { requested_at: timestamp(), created_at: timestamp(), answeredAt: Date.now() + VENDOR_DELAY_MS }
  actions.unshift({
    id,
    unit_no,
    meter_type,
    action,
    status: 'initiated',
    request_id: `RQ${8800 + id}`,
    attempts: 1,
    ...timeFields,
    ...otherFields,
  })
}

function switchMeter(meter: StoredMeter, { action, phase }: StoredAction): void {
  const newStatus = action === 'POWERCUT' ? 'DOWN' : 'UP'
  const phases = meter.m_status ?? { single: { s: newStatus, u: null } }
  for (const key of phase ? [phase] : Object.keys(phases)) phases[key] = { s: newStatus, u: timestamp() }
  meter.status = Object.values(phases).every((state) => state.s === 'DOWN') ? 'DOWN' : 'UP'
}

/** Updates the actions that the vendors have completed by now, and switches their meters. */
export function completeDueActions(site: Site): void {
  for (const action of [...getMeterActions(site)].reverse()) {
    if (action.answeredAt === undefined || action.answeredAt > Date.now()) continue
    const meter = findMeter(site, action.unit_no, action.meter_type)
    const isReached = meter && meter.unit_no !== CASE_UNITS.outOfReach
    if (isReached && action.action?.startsWith('POWER')) switchMeter(meter, action)
    const [status, tp_remarks] = isReached ? ['completed', 'Done'] : ['failed', 'Meter not reachable']
    Object.assign(action, { status, tp_remarks, updated_at: timestamp(), answeredAt: undefined })
  }
}

/** For routes that begin with `UNIT_PATH`. */
export const withMeter =
  (createReply: (meter: StoredMeter, call: Call, site: Site) => unknown): Handler =>
  (call, site) => {
    completeDueActions(site)
    const meter = findMeter(site, call.params.unit, getRequestedMeterType(call))
    return meter ? createReply(meter, call, site) : refusal('This unit has no such meter.')
  }
