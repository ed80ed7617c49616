import { formatDate, parseServerTime } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import type { Column } from '@/common/ui/lists/Column'
import type { IdleUnit, SyncRun } from './syncSummary'

const SYNC_STATE_BADGES = {
  success: { text: LANG.SUCESS, tone: 'success' },
  danger: { text: LANG.API_ERROR, tone: 'error' },
  warning: { text: LANG.NO_DATA_RECEIVED, tone: 'warning' },
} as const

const formatError = ({ data: { error = '' } }: SyncRun) =>
  error && typeof error === 'object' ? JSON.stringify(error) : String(error ?? '')

export const SYNC_RUN_COLUMNS: Column<SyncRun>[] = [
  { key: 'created_at', label: LANG.SYNC_TIME, text: (run) => formatDate(parseServerTime(run.created_at), 'h:mm A') },
  { key: 'site_code', label: LANG.SITE_CODE },
  { key: 'service', label: LANG.VENDOR },
  {
    key: 'state',
    label: LANG.STATUS,
    text: (run) => SYNC_STATE_BADGES[run.state].text,
    tone: (run) => SYNC_STATE_BADGES[run.state].tone,
  },
  { key: 'fetched', label: LANG.READINGS, text: (run) => String(run.data.fetched?.size ?? ''), numeric: true },
  { key: 'error', label: LANG.REMARKS, text: formatError, wide: true },
]

export const IDLE_UNIT_COLUMNS: Column<IdleUnit>[] = [
  { key: 'unit_no', label: LANG.UNIT_NO },
  { key: 'name', label: LANG.NAME, text: (unit) => unit.user_details?.name ?? '' },
  { key: 'phone', label: LANG.MOBILE_NO, text: (unit) => unit.user_details?.phone_no ?? '' },
]
