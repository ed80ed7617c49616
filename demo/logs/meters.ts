// The meter service. The generator's power meter has four months of readings; any other is still to be set up.
import { csvReply, refusal, success, type Call, type AnyRecord, type Routes, type Site } from '../core/route'
import { dayFromToday, nextId, timestamp, times } from '../core/sample'
import { perSite } from '../core/share'

type Row = AnyRecord & { id: number }

/** `readings` are newest first. */
type Meter = { kind: string; config: Row; readings: Row[] }

const dailyReadings = () =>
  times(120, (n) => {
    const date_time = `${dayFromToday(-n - 1)} 08:00:00`
    const [grid, dg] = [48_210 - n * 310 - (n % 7) * 25, 1284 - Math.floor(n / 7) * 60]
    return {
      id: 120 - n,
      grid: String(grid),
      dg: String(dg),
      date_time,
      created_at: `${dayFromToday(-n - 1)} 02:35:00`,
      tag: n % 30 === 4 ? 'Audit' : null,
    }
  })

const meters = perSite(({ graph }): Meter[] => {
  const { _ID, uuid } = graph.getByName('ASSET', 'Diesel generator')
  const data = { unit_no: 'DG-1', reading_type: 'power' }
  const config = { id: 1, unit_no: 'DG-1', meter_no: uuid, resource_id: _ID, grid_start: 11_000, dg_start: 200, data }
  return [{ kind: 'power', config, readings: dailyReadings() }]
})

/** A unit is named by its own number, or by the `_ID` of its object. */
const meterOf = ({ params }: Call, site: Site) =>
  meters(site).find(
    ({ kind, config }) =>
      kind === params.kind && [config.unit_no, config.resource_id].map(String).includes(params.unit!),
  )

function setUp(call: Call, site: Site, config: AnyRecord): Meter {
  const meter = { kind: call.params.kind!, config: { ...config, id: meters(site).length + 1 }, readings: [] }
  meters(site).push(meter)
  return meter
}

/** The first reading after a change counts from the new meter's start. */
const before = ({ config, readings }: Meter, at: number): AnyRecord =>
  readings[at]?.next_start ?? readings[at] ?? { grid: config.grid_start ?? 0, dg: config.dg_start ?? 0 }

function readingsOf(meter?: Meter): AnyRecord[] {
  return (meter?.readings ?? []).map((reading, at) => {
    const used = (key: string) => Number(reading[key] ?? 0) - Number(before(meter!, at + 1)[key] ?? 0)
    return { ...reading, next_start: undefined, consumption_grid: used('grid'), consumption_dg: used('dg') }
  })
}

export const powerReadingsOf = (site: Site, _ID: unknown) =>
  readingsOf(meters(site).find(({ kind, config }) => kind === 'power' && config.resource_id === Number(_ID)))

const UNIT = 'meter/v1/society/:site/unit/:unit/:kind'

export const meterRoutes: Routes = {
  'GET main/users/:site': ({ params }, { users }) =>
    users
      .filter(({ societyId }) => societyId === Number(params.site))
      .map(({ id, name, flat_no, email, phone_no, tenant }) => ({
        id,
        name,
        flat_no,
        email,
        phone_no,
        tenant: flat_no ? Number(tenant) : null,
      })),
  [`GET ${UNIT}/config`]: (call, site) => success(meterOf(call, site)?.config),
  [`POST ${UNIT}/config`]: (call, site) => {
    const meter = meters(site).find(({ config }) => config.id === call.body.id) ?? setUp(call, site, call.body)
    return success(Object.assign(meter.config, call.body), 'Configuration saved.')
  },
  [`GET ${UNIT}/reading`]: (call, site) => success(readingsOf(meterOf(call, site))),
  [`GET ${UNIT}/reading/last`]: (call, site) => success(meterOf(call, site)?.readings[0]),
  [`GET ${UNIT}/reading/export`]: (call, site) => csvReply(readingsOf(meterOf(call, site))),
  [`POST ${UNIT}/reading`]: (call, site) => {
    const { body, params } = call
    const meter = meterOf(call, site) ?? setUp(call, site, { unit_no: params.unit, resource_id: Number(params.unit) })
    if (['grid', 'dg'].some((key) => Number(body[key]) < Number(before(meter, 0)[key])))
      return { status: 'error', metadata: { msg: 'A reading cannot be lower than the one before.' } }
    meter.readings.unshift({ ...body, id: nextId(meter.readings), created_at: timestamp() })
    return success(body, 'Reading added.')
  },
  [`POST ${UNIT}/reading/delete`]: (call, site) => {
    const readings = meterOf(call, site)?.readings
    return readings?.[0]?.id === call.body.id
      ? success(readings?.shift(), 'Reading deleted.')
      : refusal('Only the newest reading can be deleted.')
  },
  [`POST ${UNIT}/reading/change`]: (call, site) => {
    const meter = meterOf(call, site)
    if (!meter) return refusal('There is no such meter.')
    const { grid_start, dg_start, reading_start_date } = call.body
    if (meter.readings[0]) meter.readings[0].next_start = { grid: grid_start, dg: dg_start }
    return success(Object.assign(meter.config, { grid_start, dg_start, reading_start_date }), 'Meter changed.')
  },
}
