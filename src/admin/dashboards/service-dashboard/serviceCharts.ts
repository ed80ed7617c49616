/*
 * Turns rows of counts into the data of bar charts. The three exported functions choose the labels
 * and titles, and a shared function builds the bars, so number format and colours are the same in
 * each chart.
 */
import { parseAmount, type Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'

export type CountRow<Label extends string> = Record<Label, string | number> & { count: Amount }

export type StaffSummary = Partial<Record<'staff_in' | 'staff_out' | 'total_staffs', Amount>>

/**
 * Assigned by position. From the fourth bar on, the last colour is repeated.
 */
const BAR_COLOURS = ['#3f7fc4', '#e0a030', '#c8553d']

function createBarChart(title: string, rows: (readonly [label: string, count: Amount])[]) {
  const points = rows.map(([, count], at) => {
    // Counts are shown as whole numbers, and the fraction is cut off, not rounded: 12.7 becomes
    // 12.
    const value = Math.trunc(parseAmount(count))
    return { value, note: String(value), colour: BAR_COLOURS[at] ?? BAR_COLOURS.at(-1) }
  })
  // Labels and points come from the same rows in the same order, which is what links a bar to its
  // label.
  return { kind: 'bars' as const, title, labels: rows.map(([label]) => label), series: [{ points }] }
}

export const createAgingChart = (rows: CountRow<'duration'>[]) => ({
  ...createBarChart(
    LANG.OPEN_COMPLAINTS_VS_AGE,
    rows.map(({ duration, count }) => [String(duration), count]),
  ),
  valueTitle: LANG.COMPLAINT_COUNT,
  categoryTitle: LANG.COMPLAINT_AGE_DAYS,
})

/**
 * Level 2 is labelled "L-2".
 */
export const createEscalationChart = (rows: CountRow<'level'>[]) => ({
  ...createBarChart(
    LANG.ESCALATION_VS_COMPLAINT,
    rows.map(({ level, count }) => [`L-${level}`, count]),
  ),
  valueTitle: LANG.COMPLAINT_COUNT,
  categoryTitle: LANG.ESCALATION_LEVEL,
})

/**
 * The three bars and their order are fixed, so each keeps its colour even if the summary is empty.
 */
export const createStaffChart = ({ staff_in, staff_out, total_staffs }: StaffSummary) => ({
  ...createBarChart(LANG.STAFF_STATISTICS, [
    [LANG.IN.toUpperCase(), staff_in],
    [LANG.OUT.toUpperCase(), staff_out],
    [LANG.STAFF, total_staffs],
  ]),
  valueTitle: LANG.STAFFS_COUNT,
})
