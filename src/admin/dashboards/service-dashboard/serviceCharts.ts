import { parseAmount, type Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'

export type Counted<Label extends string> = Record<Label, string | number> & { count: Amount }

export type StaffSummary = Partial<Record<'staff_in' | 'staff_out' | 'total_staffs', Amount>>

/** Blue, orange and red; every further bar is red too. */
const COLOURS = ['#3f7fc4', '#e0a030', '#c8553d']

function bars(title: string, rows: (readonly [label: string, count: Amount])[]) {
  const points = rows.map(([, count], at) => {
    const value = Math.trunc(parseAmount(count))
    return { value, note: String(value), colour: COLOURS[at] ?? COLOURS.at(-1) }
  })
  return { kind: 'bars' as const, title, labels: rows.map(([label]) => label), series: [{ points }] }
}

export const agingChart = (rows: Counted<'duration'>[]) => ({
  ...bars(
    LANG.OPEN_COMPLAINTS_VS_AGE,
    rows.map(({ duration, count }) => [String(duration), count]),
  ),
  valueTitle: LANG.COMPLAINT_COUNT,
  categoryTitle: LANG.COMPLAINT_AGE_DAYS,
})

export const escalationChart = (rows: Counted<'level'>[]) => ({
  ...bars(
    LANG.ESCALATION_VS_COMPLAINT,
    rows.map(({ level, count }) => [`L-${level}`, count]),
  ),
  valueTitle: LANG.COMPLAINT_COUNT,
  categoryTitle: LANG.ESCALATION_LEVEL,
})

export const staffChart = ({ staff_in, staff_out, total_staffs }: StaffSummary) => ({
  ...bars(LANG.STAFF_STATISTICS, [
    [LANG.IN.toUpperCase(), staff_in],
    [LANG.OUT.toUpperCase(), staff_out],
    [LANG.STAFF, total_staffs],
  ]),
  valueTitle: LANG.STAFFS_COUNT,
})
