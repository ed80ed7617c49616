// The records that the master dashboard lists. `DetailRow` declares only the fields that the code uses by name.
import { toDate, type DateValue } from '@/common/format/dates'
import { parseJsonFields } from '@/common/society/jsonFields'

export interface DetailRow {
  category?: string
  attendance?: string
  whom_to_meet?: unknown
  tower?: unknown
  created_at?: string
  /** The name of an HTML file about the asset. Only planned maintenance tasks have this field. */
  asset_page?: string
}

export interface StaffCategory {
  name: string
  total: number
  present: number
  absent: number
}

export const parseVisitData = (rows: DetailRow[]) =>
  rows.map((row) => parseJsonFields<DetailRow>(row, ['whom_to_meet', 'tower']))

export function mapByCategory(rows: readonly DetailRow[]): StaffCategory[] {
  return [...new Set(rows.map(({ category }) => category ?? ''))].map((name) => {
    const staff = rows.filter(({ category }) => (category ?? '') === name)
    const countByAttendance = (attendanceState: string) =>
      staff.filter(({ attendance }) => attendance === attendanceState).length
    return { name, total: staff.length, present: countByAttendance('PRESENT'), absent: countByAttendance('ABSENT') }
  })
}

/** Returns the time between two dates, such as "2 day(s) 1 hr 5 min(s) ". */
export function diffBetweenDates(startDate: DateValue, endDate: DateValue = new Date()): string {
  const minutes = Math.floor(Math.abs(Number(toDate(endDate)) - Number(toDate(startDate))) / 60_000)
  const formatTimeUnit = (count: number, unit: string, textAfterSingle: string) =>
    (count > 0 ? `${count} ${unit}` : '') + (count > 1 ? '(s) ' : textAfterSingle)
  return (
    formatTimeUnit(Math.floor(minutes / 1440), 'day', ' ') +
    formatTimeUnit(Math.floor(minutes / 60) % 24, 'hr', ' ') +
    formatTimeUnit(minutes % 60, 'min', '')
  )
}
