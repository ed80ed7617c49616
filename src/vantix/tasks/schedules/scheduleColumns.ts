import { formatDate, parseServerTime } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import type { Column } from '@/common/ui/lists/Column'
import { isActive, type Schedule } from '../records'
import { parseScheduleData } from './scheduleRecord'

const createStartDateColumn = (pattern?: string): Column<Schedule> => ({
  key: 'start_date',
  label: LANG.START_DATE,
  text: ({ start_date }) => formatDate(parseServerTime(start_date), pattern),
})

const SHARED_COLUMNS: Column<Schedule>[] = [
  {
    key: 'name',
    label: LANG.TASK_NAME_CATEGORY,
    text: ({ name, category }) => (category ? `${name} (${category})` : name),
  },
  { key: 'asset_name', label: LANG.ASSET, text: ({ asset }) => asset?.name ?? '' },
  { key: 'description', label: LANG.DESCRIPTION, wide: true },
  { key: 'frequency', label: LANG.FREQUENCY },
  { key: 'before', label: LANG.ALERT_DAY, text: ({ before }) => (before ? `${before} ${LANG.DAY}` : '') },
]

export const SCHEDULE_COLUMNS: Column<Schedule>[] = [
  ...SHARED_COLUMNS.toSpliced(3, 0, createStartDateColumn('DD-MMM')),
  {
    key: 'active',
    label: LANG.ACTIVE,
    text: (schedule) => (isActive(schedule) ? LANG.YES : LANG.NO),
    tone: (schedule) => (isActive(schedule) ? 'success' : 'error'),
  },
]

export const PENDING_COLUMNS: Column<Schedule>[] = [
  ...SHARED_COLUMNS.toSpliced(3, 0, createStartDateColumn()),
  {
    key: 'start_week',
    label: LANG.START_WEEK_START_DATE,
    text: (schedule) =>
      parseScheduleData(schedule).start_week || formatDate(parseServerTime(parseScheduleData(schedule).start_date)),
  },
  { key: 'remark', label: LANG.REMARKS },
  { key: 'status', label: LANG.STATUS, text: ({ status }) => (status === 'DONE' ? LANG.STATUS_COMPLETED : '') },
]
