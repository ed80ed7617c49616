// The periods in which assets ran. The IoT service returns them as readings, and the run-time book as its entries.
import { success, type Handler, type AnyRecord, type Routes, type Site } from '../core/route'
import { DAY, HOUR, times } from '../core/sampleHelpers'
import { perSite } from '../core/perSite'
import { listElectricityUse } from '../home/consumptionFigures'

/** The units of electricity that a new engine produces from a litre of fuel. */
const UNITS_PER_LITRE = 3.6

function createWeeklyRun(device: number, n: number): AnyRecord {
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

const runs = perSite(({ graph }) =>
  times(17, (n) => createWeeklyRun(graph.getByName('ASSET', 'Diesel generator')._ID, n)),
)

export const getRuns = (site: Site, device: unknown) =>
  runs(site).filter((run) => run.device === String(device) && !run.isDeleted)

/** Returns undefined if no fuel was used. */
export function getEfficiency(runs: AnyRecord[]) {
  const sumField = (key: string) => runs.reduce((sum, run) => sum + Number(run[key] || 0), 0)
  const [consumed, produced, duration] = [sumField('Fuel'), sumField('Total Unit'), sumField('Duration')]
  if (consumed) return { efficiency: (produced / consumed / UNITS_PER_LITRE).toFixed(2), consumed, produced, duration }
}

const listNewestRuns =
  (key: string): Handler =>
  ({ query }, site) =>
    success({ [key]: getRuns(site, query.device).slice(0, Number(query.limit)) })

function addRun(site: Site, run: AnyRecord): void {
  runs(site).unshift({ ...run, _ID: `run-${runs(site).length}` })
}

export const runRoutes: Routes = {
  'GET iot/iot1/v1/readings': (call, site) =>
    (call.query._group_by ? listElectricityUse : listNewestRuns('efficiency'))(call, site),
  'GET iot/iot1/v1/runs': listNewestRuns('runs'),
  'POST iot/iot1/v1/reading': ({ body }, site) => success(addRun(site, body), 'Reading added.'),
  'POST iot/iot1/v1/run': ({ body, query }, site) => ({
    status: true,
    data: addRun(site, { ...body, device: query.device }),
  }),
  'DELETE iot/iot1/v1/reading': ({ query }, site) => {
    for (const run of runs(site)) if (run._ID === query._ID) run.isDeleted = true
    return success(undefined, 'Reading deleted.')
  },
  'GET ppm/v3/assetefficiency': ({ query }, site) => {
    const summary = getEfficiency(getRuns(site, query.id))
    return success(summary && { summary })
  },
}
