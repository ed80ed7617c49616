// The periods in which assets ran: the IoT service's readings, which are also the entries of the run-time book.
import { success, type Handler, type AnyRecord, type Routes, type Site } from '../core/route'
import { DAY, HOUR, times } from '../core/sample'
import { perSite } from '../core/share'
import { electricityUse } from '../home/consumptionFigures'

/** What a litre of fuel yields in a new engine. */
const UNITS_A_LITRE = 3.6

function weeklyRun(device: number, n: number): AnyRecord {
  const [start, Duration, end] = [Date.now() - (n * 7 + 2) * DAY, 1 + (n % 3), 1284 - n * 60]
  const times = { 'Start Time': start, 'End Time': start + Duration * HOUR, Duration }
  const run = {
    _ID: `run-${n}`,
    device,
    ...times,
    'Start Unit': end - 60,
    'End Unit': end,
    'Total Unit': 60,
    Fuel: 18 + (n % 4),
  }
  return Object.fromEntries(Object.entries(run).map(([key, value]) => [key, String(value)]))
}

const runs = perSite(({ graph }) => times(17, (n) => weeklyRun(graph.getByName('ASSET', 'Diesel generator')._ID, n)))

export const runsOf = (site: Site, device: unknown) =>
  runs(site).filter((run) => run.device === String(device) && !run.gone)

/** Undefined where no fuel was used. */
export function efficiencyOf(runs: AnyRecord[]) {
  const total = (key: string) => runs.reduce((sum, run) => sum + Number(run[key] || 0), 0)
  const [consumed, produced, duration] = [total('Fuel'), total('Total Unit'), total('Duration')]
  if (consumed) return { efficiency: (produced / consumed / UNITS_A_LITRE).toFixed(2), consumed, produced, duration }
}

const newest =
  (key: string): Handler =>
  ({ query }, site) =>
    success({ [key]: runsOf(site, query.device).slice(0, Number(query.limit)) })

function add(site: Site, run: AnyRecord): void {
  runs(site).unshift({ ...run, _ID: `run-${runs(site).length}` })
}

export const runRoutes: Routes = {
  'GET iot/iot1/v1/readings': (call, site) =>
    (call.query._group_by ? electricityUse : newest('efficiency'))(call, site),
  'GET iot/iot1/v1/runs': newest('runs'),
  'POST iot/iot1/v1/reading': ({ body }, site) => success(add(site, body), 'Reading added.'),
  'POST iot/iot1/v1/run': ({ body, query }, site) => ({
    status: true,
    data: add(site, { ...body, device: query.device }),
  }),
  'DELETE iot/iot1/v1/reading': ({ query }, site) => {
    for (const run of runs(site)) if (run._ID === query._ID) run.gone = true
    return success(undefined, 'Reading deleted.')
  },
  'GET ppm/v3/assetefficiency': ({ query }, site) => {
    const summary = efficiencyOf(runsOf(site, query.id))
    return success(summary && { summary })
  },
}
