import { LANG } from '@/common/language/texts'
import type { Flag } from '@/common/society/records'
import type { Column } from '@/common/ui/lists/Column'
import type { Id } from '../vehicleRequests'

export interface GateEntry {
  status?: Flag
  date_time?: string
  vehicle_no?: string
  user_id?: Id
  rf_id?: string
}

const isIncoming = ({ status }: GateEntry) => Boolean(status) && status !== '0'

export const DIRECTION_COLUMN: Column<GateEntry> = {
  key: 'status',
  label: LANG.STATUS,
  text: (entry) => (isIncoming(entry) ? LANG.IN : LANG.OUT).toUpperCase(),
  tone: (entry) => (isIncoming(entry) ? 'success' : 'info'),
}
