// The units' meters and what their vendors have been asked. The readings are those of the books.
import type { Meter } from '@/admin/meters/meterRecord'
import type { MeterAction } from '@/admin/meters/remote/actionLog'
import { LAKEVIEW } from '../accounts/people'
import { readingsOf } from '../books/readings'
import { refusal, type Call, type Handler, type AnyRecord, type Site } from '../core/route'
import { DAY, dateInMonth, HOUR, nextId, nthInCycle, timestamp, times } from '../core/sample'
import { lakeviewOnly } from '../core/share'

export const SOCIETY = 'meter/v1/society/:society'
export const UNIT = `${SOCIETY}/unit/:unit`

/** As the vendors know them. */
export const vendorSites = lakeviewOnly(() => [
  { site_name: 'Lakeview towers', site_code: 'LKV', service: 'RADIUS' },
  { site_name: 'Lakeview villas', site_code: 'LKVE', service: 'CAPITAL' },
  { site_name: null, site_code: 'LKVX', service: 'RADIUS' },
])

/** The meters that show one case each. Those of cluster E have three phases. */
export const CASES = { twoMeters: 'B-101', outOfReach: 'B-103', cutOff: 'B-104', readByHand: 'B-105' }

export type StoredMeter = Meter & { id: number; meter_type: number }

function sampleMeter(unit_no: string, meter_type: number, n: number): StoredMeter {
  const isVilla = unit_no.startsWith('E')
  const status = unit_no === CASES.cutOff ? 'DOWN' : 'UP'
  const phases = (isVilla ? ['A', 'B', 'C'] : ['single']).map((phase) => [phase, { s: status, u: null }])
  const vendor = {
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
    ...(unit_no !== CASES.readByHand && vendor),
  }
}

export const metersOf = lakeviewOnly((site) => {
  const units = [...new Set(readingsOf(site).map(({ unit_no }) => unit_no))]
  return [...units.map((unit, n) => sampleMeter(unit, 0, n)), sampleMeter(CASES.twoMeters, 1, units.length)]
})

export const typeAsked = ({ query }: Call) => Number(query.METER_NO_TYPE ?? 0)

export const findMeter = (site: Site, unit: unknown, type: unknown) =>
  metersOf(site).find(({ unit_no, meter_type }) => unit_no === unit && meter_type === Number(type))

/** The oldest first. */
export const readingsOfMeter = (site: Site, { unit_no, meter_type }: StoredMeter) =>
  readingsOf(site)
    .filter((reading) => reading.unit_no === unit_no && reading.METER_NO_TYPE === meter_type)
    .sort((one, other) => one.date_time.localeCompare(other.date_time))

export type Action = MeterAction & {
  /** When the vendor will have answered, in milliseconds. Missing once it has. */
  answeredAt?: number
}

export const actionsOf = lakeviewOnly((site): Action[] =>
  times(14, (n) => {
    const status = nthInCycle(['completed', 'success', 'failed', 'completed', 'unknown', 'canceled'], n)
    const time = timestamp(-(n * 19 + 3) * HOUR)
    return {
      id: 14 - n,
      unit_no: nthInCycle(metersOf(site), n * 7 + 6).unit_no,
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

const VENDOR_TAKES = 8000

export function requestAction(site: Site, meter: StoredMeter, action: string, more: AnyRecord): void {
  const actions = actionsOf(site)
  const id = nextId(actions)
  const { unit_no, meter_type } = meter
  const when = { requested_at: timestamp(), created_at: timestamp(), answeredAt: Date.now() + VENDOR_TAKES }
  actions.unshift({
    id,
    unit_no,
    meter_type,
    action,
    status: 'initiated',
    request_id: `RQ${8800 + id}`,
    attempts: 1,
    ...when,
    ...more,
  })
}

function switchMeter(meter: StoredMeter, { action, phase }: Action): void {
  const s = action === 'POWERCUT' ? 'DOWN' : 'UP'
  const phases = meter.m_status ?? { single: { s, u: null } }
  for (const key of phase ? [phase] : Object.keys(phases)) phases[key] = { s, u: timestamp() }
  meter.status = Object.values(phases).every((state) => state.s === 'DOWN') ? 'DOWN' : 'UP'
}

/** Lets happen what the vendors have done by now. */
export function catchUp(site: Site): void {
  for (const action of [...actionsOf(site)].reverse()) {
    if (action.answeredAt === undefined || action.answeredAt > Date.now()) continue
    const meter = findMeter(site, action.unit_no, action.meter_type)
    const isReached = meter && meter.unit_no !== CASES.outOfReach
    if (isReached && action.action?.startsWith('POWER')) switchMeter(meter, action)
    const [status, tp_remarks] = isReached ? ['completed', 'Done'] : ['failed', 'Meter not reachable']
    Object.assign(action, { status, tp_remarks, updated_at: timestamp(), answeredAt: undefined })
  }
}

/** For a route below `UNIT`. */
export const ofMeter =
  (answer: (meter: StoredMeter, call: Call, site: Site) => unknown): Handler =>
  (call, site) => {
    catchUp(site)
    const meter = findMeter(site, call.params.unit, typeAsked(call))
    return meter ? answer(meter, call, site) : refusal('This unit has no such meter.')
  }
