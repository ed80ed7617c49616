import { getLabel, type Labels } from '@/admin/blocks/labels'
import { parseServerTime } from '@/common/format/dates'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { globalCons } from '@/common/society/globalCons'
import type { Tone } from '@/common/toast'
import { toChoices } from '@/common/ui/inputs/selection'
import { getUnitLevelChoices } from '@/common/ui/inputs/unitChoice'
import type { Column } from '@/common/ui/lists/Column'
import type { PagedTableOptions } from '@/common/ui/lists/PagedTableController'
import { getDateTime } from '../readingRecord'

/** An action that the meter service has requested from a meter's vendor, for example a power cut. */
export interface MeterAction {
  id: number
  unit_no?: string | null
  /** Missing in some actions. */
  meter_type?: number | string | null
  action?: string
  phase?: string | null
  status?: string
  request_id?: string | null
  /** The vendor's response. */
  tp_remarks?: string | null
  requested_at?: string | null
  updated_at?: string | null
  created_at?: string | null
  requested_by?: number | string | null
  attempts?: number | string | null
  remarks?: string | null
  dump?: unknown
}

const isActionDone = ({ status }: MeterAction) => status === 'success' || status === 'completed'

/** Whether the vendor still has to report the action's result. */
export const isActionPending = (action: MeterAction) =>
  !isActionDone(action) && !['failed', 'canceled'].includes(action.status ?? '')

const FILTERABLE_ACTION_LABELS: Labels = {
  POWERCUT: LANG.POWER_CUT,
  POWERRESTORE: LANG.POWER_RESTORE,
  METER_RECHARGE: LANG.RECHARGE,
}

const ACTION_LABELS: Labels = { ...FILTERABLE_ACTION_LABELS, SEND_TOKEN: LANG.SEND_TOKEN }

const STATUS_LABELS: Labels = {
  unknown: LANG.STATUS_UNKNOWN,
  initiated: LANG.STATUS_INITIATED,
  waiting: LANG.WAITING,
  failed: LANG.FAILED,
  success: LANG.SUCESS,
  completed: LANG.STATUS_COMPLETED,
  canceled: LANG.CANCELLED,
}

/** Returns a text such as "B-102 · Power cut · B". The last part is the phase. */
export const describeAction = ({ unit_no, action, phase }: MeterAction) =>
  [unit_no, getLabel(ACTION_LABELS, action), phase].filter(Boolean).join(' · ')

const STATUS_TONES: Record<string, Tone> = {
  failed: 'error',
  success: 'success',
  completed: 'success',
  canceled: 'warning',
}

const createTimeColumn = (key: 'requested_at' | 'updated_at' | 'created_at', label: string): Column<MeterAction> => ({
  key,
  label,
  text: (row) => getDateTime(parseServerTime(row[key])),
})

const COLUMNS: Column<MeterAction>[] = [
  { key: 'unit_no', label: LANG.UNIT, text: (row) => row.unit_no || '-' },
  { key: 'action', label: LANG.ACTION, text: (row) => getLabel(ACTION_LABELS, row.action) },
  {
    key: 'status',
    label: LANG.STATUS,
    text: (row) => getLabel(STATUS_LABELS, row.status),
    tone: (row) => STATUS_TONES[row.status ?? ''],
  },
  { key: 'request_id', label: LANG.REQUEST_ID },
  { key: 'tp_remarks', label: LANG.RESPONSE },
  { key: 'phase', label: LANG.PHASE },
  createTimeColumn('requested_at', LANG.REQUESTED_AT),
  createTimeColumn('updated_at', LANG.UPDATE_AT),
]

const getRequesterName = ({ requested_by: id }: MeterAction) =>
  id ? (globalCons.allUsersById?.[id]?.name ?? String(id)) : ''

const formatDump = ({ dump }: MeterAction) => (typeof dump === 'string' ? dump : dump ? JSON.stringify(dump) : '')

const DETAIL_COLUMNS: Column<MeterAction>[] = [
  createTimeColumn('created_at', LANG.CREATED_AT),
  { key: 'requested_by', label: LANG.REQUESTED_BY, text: getRequesterName },
  { key: 'attempts', label: LANG.CYCLE },
  { key: 'remarks', label: LANG.REMARKS },
  { key: 'dump', label: LANG.DUMP, text: formatDump, wide: true },
]

const ACTION_FILTERS = {
  unit_no: {
    type: 'search',
    label: `${LANG.TOWER} / ${LANG.UNIT}`,
    placeholder: LANG.ALL,
    choices: () => [...getUnitLevelChoices('tower'), ...getUnitLevelChoices('unit')],
  },
  action: {
    type: 'choice',
    label: LANG.ACTION,
    placeholder: LANG.ALL,
    choices: toChoices(FILTERABLE_ACTION_LABELS),
  },
  status: {
    type: 'choice',
    label: LANG.STATUS,
    placeholder: LANG.ALL,
    choices: [
      { value: 'failed', label: LANG.FAILED },
      { value: 'success,completed', label: LANG.SUCESS_COMPLETED },
      { value: 'unknown,waiting,initiated', label: LANG.UNKNOWN_WAITING },
    ],
  },
} as const

export const createActionLogOptions = (
  checkStatus: (row: MeterAction) => unknown,
): PagedTableOptions<MeterAction, typeof ACTION_FILTERS> => ({
  heading: LANG.METER_ACTION_REQUESTS,
  columns: COLUMNS,
  detailColumns: DETAIL_COLUMNS,
  filters: ACTION_FILTERS,
  load({ unit_no, action, status }, page_no) {
    const query = { page_no, unit_no, action, 'statuses[]': status?.split(',') }
    return DataService.getMeterRequest(DataService.societyPath('latestmeteraction'), query)
  },
  action: { label: LANG.CHECK_STATUS_ATTEMPT_RECHARGE, isOffered: (row) => !isActionDone(row), run: checkStatus },
})
