// The time series of a field. It is made up when first asked for, and ends on the value that the record holds.
import { refusal, success, type Handler, type AnyRecord, type Routes, type Site } from '../core/route'
import { DAY, nthInCycle, times } from '../core/sample'
import { perSite } from '../core/share'

const store = perSite(() => ({ points: [] as AnyRecord[], seen: new Map<string, string>(), count: 0 }))

const SOURCES = [
  { tp: 'S' },
  { tp: 'S' },
  { tp: 'M' },
  { tp: 'WO-1003' },
  { tp: '0', rm: '{"formula":"previous + Duration"}' },
]

function add(site: Site, point: AnyRecord): void {
  store(site).points.push({ ...point, _ID: `point-${++store(site).count}` })
}

/** A value that was saved in the record since the last read becomes a point too. */
function follow(site: Site, device: string, id: string): void {
  const field = site.forms.fields.find((one) => String(one.id) === id)
  const value = ['ASSET', 'VENDOR'].flatMap((label) => site.graph.findAll(label, { _ID: Number(device) }))[0]?.[
    field?.name ?? ''
  ]
  const text = typeof value === 'object' ? JSON.stringify(value) : String(value ?? '')
  const { seen } = store(site)
  const before = seen.get(`${device} ${id}`)
  seen.set(`${device} ${id}`, text)
  if (!text || text === before) return
  if (before !== undefined || typeof value !== 'number')
    return add(site, { device, [id]: text, at: String(Date.now()), by: '1', tp: 'M' })
  times(180, (n) => {
    const earlier = value * (1 - (n + Math.sin(n) * 0.8) / 400)
    add(site, { device, [id]: earlier.toFixed(1), at: String(Date.now() - n * DAY), by: '3', ...nthInCycle(SOURCES, n) })
  })
}

const list: Handler = ({ query }, site) => {
  const [id] = query.fields.split(',')
  follow(site, query.device, id)
  const timeOf = (text?: string) => new Date(text?.replace(' ', 'T') ?? NaN).getTime()
  const isInPeriod = (at: number) => !(at < timeOf(query.from) || at > timeOf(query.to))
  const found = store(site).points.filter(
    (point) => point.device === query.device && id in point && isInPeriod(Number(point.at)),
  )
  return success(found.sort((one, other) => other.at - one.at).slice(0, Number(query.limit) || undefined))
}

const DATA = 'ppm/v1/site/:site/iot/data'

export const historyRoutes: Routes = {
  [`GET ${DATA}`]: list,
  [`POST ${DATA}`]: ({ query, body, user }, site) => {
    if (Object.values(body.data[0]).includes('')) return refusal('The value is missing.')
    add(site, { ...body.data[0], device: query.device, by: String(user.id) })
    return success({ success: 1 }, 'Data added.')
  },
  [`PUT ${DATA}`]: ({ body }, site) => {
    const point = store(site).points.find(({ _ID }) => _ID === body.data[0]._ID)
    return point
      ? success({ success: 1, point: Object.assign(point, body.data[0]) }, 'Data updated.')
      : success({ success: 0 })
  },
  [`DELETE ${DATA}`]: ({ query }, site) => {
    const { points } = store(site)
    store(site).points = points.filter(({ _ID }) => _ID !== query.ids)
    return success({ success: points.length - store(site).points.length })
  },
}
