import { formatDate } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import { globalCons } from '@/common/society/globalCons'
import type { Column } from '@/common/ui/lists/Column'

export interface Change {
  updated_at?: string | null
  /** A user's id. */
  updated_by?: number | string | null
}

export const CHANGED_AT_COLUMN: Column<Change> = {
  key: 'updated_at',
  label: LANG.LAST_UPDATED,
  text: ({ updated_at }) => formatDate(updated_at) || '-',
}

export const CHANGED_BY_COLUMN: Column<Change> = {
  key: 'updated_by',
  label: LANG.LAST_UPDATED_BY,
  text: ({ updated_by }) => (updated_by ? (globalCons.username?.[updated_by] ?? String(updated_by)) : '-'),
}
