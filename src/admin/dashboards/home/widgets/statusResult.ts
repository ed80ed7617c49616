// Counts work orders by status and category. Keep the names of the result's fields: dashboard components use them.
import { parseAmount, type Amount } from '@/common/format/money'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { isFlagSet, type Flag } from '@/common/society/records'
import { createSeriesChart } from './charts'
import { getPercentage } from './chartHelpers'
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
type GetStatusGroup = (status: StatusRow['Status']) => StatusGroup

export type StatusResult = ReturnType<typeof createStatusResult>

const createZeroCounts = (): Counts => ({ today_total: 0, today_open: 0, today_close: 0, today_hold: 0 })
const createEmptyRows = (): Row[] => []

export const createStatusResult = ({ startDate, endDate }: Period) => ({
  ...{ from_date: startDate, to_date: endDate, ...createZeroCounts(), today_complete_percentage: 0 },
  ...{
    today_total_data: createEmptyRows(),
    today_open_data: createEmptyRows(),
    today_close_data: createEmptyRows(),
    today_hold_data: createEmptyRows(),
  },
  ...{ delay: 0, delay_data: createEmptyRows(), unassigned: 0, unassigned_data: createEmptyRows() },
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
  // These fields stay 0 or empty, but the HTML of stored dashboards may show them.
  ...{ total: 0, open: 0, close: 0, hold: 0, complete_percentage: 0, category_today_total: 0 },
  ...{
    total_data: createEmptyRows(),
    open_data: createEmptyRows(),
    close_data: createEmptyRows(),
    hold_data: createEmptyRows(),
    open_hold_data: createEmptyRows(),
  },
})

export function addStatusCounts(result: StatusResult, rows: StatusRow[], getGroup: GetStatusGroup): void {
  for (const { Status, count, workorders } of rows) {
    for (const group of [getGroup(Status), 'total'] as const) {
      result[`today_${group}`] += parseAmount(count)
      result[`today_${group}_data`] = result[`today_${group}_data`].concat(workorders ?? [])
    }
  }
  result.delay_data = result.today_total_data.filter(({ df }) => isFlagSet(df as Flag))
  result.delay = result.delay_data.length
  result.today_complete_percentage = getPercentage(result.today_close, result.today_total)
}

export function countByCategory(rows: StatusRow[], getGroup: GetStatusGroup): Record<string, Counts> {
  const categories = new Map<string, Counts>()
  for (const { Category, Status, count } of rows) {
    const name = Category || LANG.NOT_AVAILABLE_SHORT
    const counts = categories.get(name) ?? createZeroCounts()
    counts[`today_${getGroup(Status)}`] += parseAmount(count)
    counts.today_total += parseAmount(count)
    categories.set(name, counts)
  }
  return Object.fromEntries(categories)
}

const formatClosedShare = ({ today_close: closed, today_total: total }: Counts) =>
  insertValues(LANG.CLOSED_SHARE, { percent: Math.round(getPercentage(closed, total)), closed, total })

export function createStatusChart({ category, from_date: start, to_date: end }: StatusResult, categoryTitle: string) {
  const rows = Object.values(category)
  const getPoints = (group: StatusGroup, formatNote?: typeof formatClosedShare) =>
    rows.map((counts) => ({ value: counts[`today_${group}`], note: formatNote?.(counts) }))
  return createSeriesChart({
    ...{ kind: 'bars', stacked: 'percent', legend: 'none', height: Math.max(230, 80 + rows.length * 24) },
    title: insertValues(LANG.COMPLETED_BETWEEN, { start, end }),
    categoryTitle,
    valueTitle: LANG.DATA_IN_PERCENT,
    labels: Object.keys(category),
    series: [
      { name: LANG.STATUS_COMPLETED, colour: 'darkolivegreen', points: getPoints('close') },
      { name: LANG.HOLD, colour: 'grey', points: getPoints('hold') },
      { name: LANG.OPEN, colour: '#FFBF00', points: getPoints('open', formatClosedShare) },
    ],
  })
}
