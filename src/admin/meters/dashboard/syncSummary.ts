import { parseJsonObject } from '@/common/format/parseJson'
import { toSentence } from '@/common/format/wording'
import { globalCons } from '@/common/society/globalCons'
import type { UserEntry } from '@/common/society/records'
import type { Fact } from '@/common/ui/fact'

interface RunData {
  error?: unknown
  fetched?: { size?: number | string }
}

/** One attempt to fetch readings from a vendor. */
export interface SyncRun {
  site_code?: string
  service?: string
  created_at?: string
  /** -1 if the sync failed. */
  processed?: number | string
  data: RunData
  /** "danger" means that the vendor's service failed, "warning" that it sent no readings. */
  state: 'success' | 'danger' | 'warning'
}

export interface IdleUnit {
  unit_no: string
  user_details?: UserEntry
}

export interface SyncSummary {
  sync_detail: SyncRun[]
  no_consumption: IdleUnit[]
  api_err_count: number
  data_err_count: number
  /** All other figures that the service sent. */
  figures: Fact[]
}

/** The service sends the rows as a list or as a map by id. */
const parseRows = <Row>(data: unknown) =>
  Object.values<Row>(parseJsonObject<Record<string, Row>>(data) ?? {}).filter(Boolean)

function parseSyncRun(run: SyncRun): SyncRun {
  const data = parseJsonObject<RunData>(run.data) ?? {}
  const hasFailed = Number(run.processed) === -1 || data.error
  const hasNoReadings = String(data.fetched?.size) === '0'
  return { ...run, data, state: hasFailed ? 'danger' : hasNoReadings ? 'warning' : 'success' }
}

export function parseSummary({ sync_detail, no_consumption, ...otherFigures }: Record<string, unknown>): SyncSummary {
  const users = new Map(Object.values(globalCons.allUsersById ?? {}).map((user) => [user.flat_no, user]))
  const runs = parseRows<SyncRun>(sync_detail).map(parseSyncRun)
  const countRuns = (countedState: SyncRun['state']) => runs.filter(({ state }) => state === countedState).length
  return {
    sync_detail: runs,
    no_consumption: parseRows<IdleUnit>(no_consumption).map((unit) => ({
      ...unit,
      user_details: users.get(unit.unit_no),
    })),
    api_err_count: countRuns('danger'),
    data_err_count: countRuns('warning'),
    figures: Object.entries(otherFigures).flatMap(([key, value]): Fact[] =>
      typeof value === 'object' ? [] : [[toSentence(key), String(value)]],
    ),
  }
}
