// The past values of a field. For a number, they are invented at the first request, and end with the record's current
// value.
import { refusal, success, type Handler, type AnyRecord, type Routes, type Site } from '../core/route'
import { DAY, nthInCycle, times } from '../core/sampleHelpers'
import { perSite } from '../core/perSite'

const history = perSite(() => ({ points: [] as AnyRecord[], lastTexts: new Map<string, string>(), count: 0 }))

const SOURCES = [
  { tp: 'S' },
  { tp: 'S' },
  { tp: 'M' },
  { tp: 'WO-1003' },
  { tp: '0', rm: '{"formula":"previous + Duration"}' },
]

function addPoint(site: Site, point: AnyRecord): void {
  history(site).points.push({ ...point, _ID: `point-${++history(site).count}` })
}

/**
 * Adds the record's value if it has changed since the last request. At the first request for a number, also invents
 * past values.
 */
function updateHistory(site: Site, device: string, id: string): void {
  const field = site.forms.fields.find((one) => String(one.id) === id)
  const value = ['ASSET', 'VENDOR'].flatMap((label) => site.graph.findAll(label, { _ID: Number(device) }))[0]?.[
    field?.name ?? ''
  ]
  const text = typeof value === 'object' ? JSON.stringify(value) : String(value ?? '')
  const { lastTexts } = history(site)
  const previousText = lastTexts.get(`${device} ${id}`)
  lastTexts.set(`${device} ${id}`, text)
  if (!text || text === previousText) return
  if (previousText !== undefined || typeof value !== 'number')
    return addPoint(site, { device, [id]: text, at: String(Date.now()), by: '1', tp: 'M' })
  times(180, (n) => {
    const earlierValue = value * (1 - (n + Math.sin(n) * 0.8) / 400)
    addPoint(site, {
      device,
      [id]: earlierValue.toFixed(1),
      at: String(Date.now() - n * DAY),
      by: '3',
      ...nthInCycle(SOURCES, n),
    })
  })
}

const listPoints: Handler = ({ query }, site) => {
  const [id] = query.fields.split(',')
  updateHistory(site, query.device, id)
  const toTime = (text?: string) => new Date(text?.replace(' ', 'T') ?? NaN).getTime()
  const isInPeriod = (at: number) => !(at < toTime(query.from) || at > toTime(query.to))
  const found = history(site).points.filter(
    (point) => point.device === query.device && id in point && isInPeriod(Number(point.at)),
  )
  return success(found.sort((one, other) => other.at - one.at).slice(0, Number(query.limit) || undefined))
}

const DATA = 'ppm/v1/site/:site/iot/data'

export const historyRoutes: Routes = {
  [`GET ${DATA}`]: listPoints,
  [`POST ${DATA}`]: ({ query, body, user }, site) => {
    if (Object.values(body.data[0]).includes('')) return refusal('The value is missing.')
    addPoint(site, { ...body.data[0], device: query.device, by: String(user.id) })
    return success({ success: 1 }, 'Data added.')
  },
  [`PUT ${DATA}`]: ({ body }, site) => {
    const point = history(site).points.find(({ _ID }) => _ID === body.data[0]._ID)
    return point
      ? success({ success: 1, point: Object.assign(point, body.data[0]) }, 'Data updated.')
      : success({ success: 0 })
  },
  [`DELETE ${DATA}`]: ({ query }, site) => {
    const { points } = history(site)
    history(site).points = points.filter(({ _ID }) => _ID !== query.ids)
    return success({ success: points.length - history(site).points.length })
  },
}
