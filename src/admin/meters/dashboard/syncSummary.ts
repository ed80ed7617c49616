import { parseJsonObject } from '@/common/format/decoded'
import { toSentence } from '@/common/format/wording'
import { globalCons } from '@/common/society/globalCons'
import type { UserEntry } from '@/common/society/records'
import type { Fact } from '@/common/ui/fact'

interface RunData {
  error?: unknown
  fetched?: { size?: number | string }
}

/** One fetch of readings from a vendor. */
export interface SyncRun {
  site_code?: string
  service?: string
  created_at?: string
  /** -1 when it failed. */
  processed?: number | string
  data: RunData
  /** "danger": the vendor's service failed. "warning": it brought no readings. */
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
  /** The summary's other figures, as they came. */
  figures: Fact[]
}

/** These come as lists, or as maps by id. */
const listOf = <Row>(sent: unknown) =>
  Object.values<Row>(parseJsonObject<Record<string, Row>>(sent) ?? {}).filter(Boolean)

function readRun(sent: SyncRun): SyncRun {
  const data = parseJsonObject<RunData>(sent.data) ?? {}
  const hasFailed = Number(sent.processed) === -1 || data.error
  return { ...sent, data, state: hasFailed ? 'danger' : String(data.fetched?.size) === '0' ? 'warning' : 'success' }
}

export function readSummary({ sync_detail, no_consumption, ...others }: Record<string, unknown>): SyncSummary {
  const users = new Map(Object.values(globalCons.allUsersById ?? {}).map((user) => [user.flat_no, user]))
  const runs = listOf<SyncRun>(sync_detail).map(readRun)
  const countOf = (wanted: SyncRun['state']) => runs.filter(({ state }) => state === wanted).length
  return {
    sync_detail: runs,
    no_consumption: listOf<IdleUnit>(no_consumption).map((unit) => ({
      ...unit,
      user_details: users.get(unit.unit_no),
    })),
    api_err_count: countOf('danger'),
    data_err_count: countOf('warning'),
    figures: Object.entries(others).flatMap(([key, value]): Fact[] =>
      typeof value === 'object' ? [] : [[toSentence(key), String(value)]],
    ),
  }
}
