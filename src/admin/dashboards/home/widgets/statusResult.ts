// The work orders of a period, counted by status and by category, as markup reads them.
import { parseAmount, type Amount } from '@/common/format/money'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { isFlagSet, type Flag } from '@/common/society/records'
import { series } from './charts'
import { percentOf } from './figures'
import type { KeyLabel, Row } from './listDialog'
import type { Period } from './periods'

export type StatusGroup = 'close' | 'open' | 'hold'

export interface StatusRow {
  Status?: string | null
  count: Amount
  Category?: string | null
  workorders?: Row[] | null
}

type Counts = Record<`today_${StatusGroup | 'total'}`, number>
type Grouping = (status: StatusRow['Status']) => StatusGroup

export type StatusResult = ReturnType<typeof emptyResult>

const noCounts = (): Counts => ({ today_total: 0, today_open: 0, today_close: 0, today_hold: 0 })
const none = (): Row[] => []

export const emptyResult = ({ startDate, endDate }: Period) => ({
  ...{ from_date: startDate, to_date: endDate, ...noCounts(), today_complete_percentage: 0 },
  ...{ today_total_data: none(), today_open_data: none(), today_close_data: none(), today_hold_data: none() },
  ...{ delay: 0, delay_data: none(), unassigned: 0, unassigned_data: none() },
  category: {} as Record<string, Counts>,
  delay_key_labels: [
    { k: 'sq', l: LANG.SEQUENCE_NO },
    { k: 'n', l: LANG.NAME },
    { k: 's', l: LANG.STATUS },
    { k: 'dr', l: LANG.DELAY_REASON },
    { k: 'cd', l: LANG.CREATED, f: 'date' },
    { k: 'ud', l: LANG.UPDATE, f: 'date' },
  ] satisfies KeyLabel[],
  fnWorkorderOpen: 'fnWorkorderOpen',
  // Nothing fills these, but stored markup may show them.
  ...{ total: 0, open: 0, close: 0, hold: 0, complete_percentage: 0, category_today_total: 0 },
  ...{ total_data: none(), open_data: none(), close_data: none(), hold_data: none(), open_hold_data: none() },
})

export function countByStatus(result: StatusResult, rows: StatusRow[], groupOf: Grouping): void {
  for (const { Status, count, workorders } of rows) {
    for (const group of [groupOf(Status), 'total'] as const) {
      result[`today_${group}`] += parseAmount(count)
      result[`today_${group}_data`] = result[`today_${group}_data`].concat(workorders ?? [])
    }
  }
  result.delay_data = result.today_total_data.filter(({ df }) => isFlagSet(df as Flag))
  result.delay = result.delay_data.length
  result.today_complete_percentage = percentOf(result.today_close, result.today_total)
}

export function countByCategory(rows: StatusRow[], groupOf: Grouping): Record<string, Counts> {
  const categories = new Map<string, Counts>()
  for (const { Category, Status, count } of rows) {
    const name = Category || LANG.NOT_AVAILABLE_SHORT
    const counts = categories.get(name) ?? noCounts()
    counts[`today_${groupOf(Status)}`] += parseAmount(count)
    counts.today_total += parseAmount(count)
    categories.set(name, counts)
  }
  return Object.fromEntries(categories)
}

const closedShare = ({ today_close: closed, today_total: total }: Counts) =>
  fill(LANG.CLOSED_SHARE, { percent: Math.round(percentOf(closed, total)), closed, total })

export function statusChart({ category, from_date: start, to_date: end }: StatusResult, categoryTitle: string) {
  const rows = Object.values(category)
  const points = (group: StatusGroup, note?: typeof closedShare) =>
    rows.map((counts) => ({ value: counts[`today_${group}`], note: note?.(counts) }))
  return series({
    ...{ kind: 'bars', stacked: 'percent', legend: 'none', height: Math.max(230, 80 + rows.length * 24) },
    title: fill(LANG.COMPLETED_BETWEEN, { start, end }),
    categoryTitle,
    valueTitle: LANG.DATA_IN_PERCENT,
    labels: Object.keys(category),
    series: [
      { name: LANG.STATUS_COMPLETED, colour: 'darkolivegreen', points: points('close') },
      { name: LANG.HOLD, colour: 'grey', points: points('hold') },
      { name: LANG.OPEN, colour: '#FFBF00', points: points('open', closedShare) },
    ],
  })
}
