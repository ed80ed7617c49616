// The rows behind one society's figure. Fields that are not named here are shown as they come.
import { toDate, type DateValue } from '@/common/format/dates'
import { parseJsonFields } from '@/common/society/jsonFields'

export interface DetailRow {
  category?: string
  attendance?: string
  whom_to_meet?: unknown
  tower?: unknown
  created_at?: string
  /** Of a planned task: its asset's page. */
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
    const count = (state: string) => staff.filter(({ attendance }) => attendance === state).length
    return { name, total: staff.length, present: count('PRESENT'), absent: count('ABSENT') }
  })
}

/** "2 day(s) 1 hr 5 min(s) ". */
export function diffBetweenDates(startDate: DateValue, endDate: DateValue = new Date()): string {
  const minutes = Math.floor(Math.abs(Number(toDate(endDate)) - Number(toDate(startDate))) / 60_000)
  const part = (count: number, unit: string, gap: string) =>
    (count > 0 ? `${count} ${unit}` : '') + (count > 1 ? '(s) ' : gap)
  return (
    part(Math.floor(minutes / 1440), 'day', ' ') +
    part(Math.floor(minutes / 60) % 24, 'hr', ' ') +
    part(minutes % 60, 'min', '')
  )
}
