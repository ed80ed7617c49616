/*
 * Turns the JSON text of a bill into a flat row of figures and creates the columns that show such
 * rows. Fixed figures are read by position from the summary lines, while the lines of the other
 * sections, except payments, become `charges`, keyed by the first value of the line. The item
 * columns look up their amounts under the same key, so an item name must match the name in the
 * bill exactly.
 */
import { parseJsonObject, parseJsonList } from '@/common/format/parseJson'
import { parseAmount, sumAmounts, type Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import type { Column } from '@/common/ui/lists/Column'

export interface ReportedBill {
  flat_no: string
  /**
   * JSON text such as `{ "Summary": [[…], […]], … }`. The meaning of a value depends on its position in the inner list.
   */
  bill?: string | null
  pmt?: Amount
  balance?: Amount
}

type FigureKey = 'arrears' | 'adjustment' | 'excess' | 'consumption' | 'current' | 'late' | 'net'

export type ReportRow = Omit<ReportedBill, 'bill'> &
  Partial<Record<FigureKey, Amount>> & { charges: Record<string, Amount> }

type BreakdownLine = readonly Amount[]

/** Returns one row for the bill, or none if `bill` is missing. Several lines for the same charge are added up. */
export function toReportRows({ bill, ...row }: ReportedBill): ReportRow[] {
  const sections = parseJsonObject<Record<string, unknown>>(bill)
  if (!sections) return []
  // Empty lists, such as the first one in a summary, and values that are not lists are dropped.
  const getLines = (name: string) =>
    parseJsonList(sections[name]).filter((line): line is BreakdownLine => Array.isArray(line) && line.length > 0)
  // Without lines the result is undefined instead of a sum, so a missing section can be told from
  // an amount of zero.
  const sumPosition = (lines: BreakdownLine[], position: number) =>
    lines.length ? sumAmounts(lines.map((line) => line.at(position))) : undefined

  const summary = getLines('Summary')
  // The names must stay in the same order as the positions. For the summary line `['', '', -250,
  // 5, 120.75, 99]`, the previous balance is -250, the adjustment 5, the current amount 120.75 and
  // the net amount 99. Position 10 is past the end of that line.
  const [previousBalance, adjustment, current, net, late] = [2, 3, 4, 5, 10].map((position) =>
    sumPosition(summary, position),
  )
  // Electricity lines stay in, so they count as charges as well as giving the consumption below.
  const chargeLines = Object.keys(sections)
    .filter((name) => name !== 'Summary' && name !== 'Payment')
    .flatMap(getLines)
  // The amount of a charge is the last value of its line, however long the line is. A name that
  // occurs twice is summed twice with the same result, and the later entry replaces the equal
  // earlier one.
  const charges = Object.fromEntries(
    chargeLines.map(([name]) => [
      name,
      sumPosition(
        chargeLines.filter((line) => line[0] === name),
        -1,
      ),
    ]),
  )
  // The sign decides the column: -250 gives arrears of 0 and an excess of -250, while 30 gives
  // arrears of 30 and an excess of 0.
  const arrearsAndExcess = {
    arrears: Math.max(0, parseAmount(previousBalance)),
    excess: Math.min(0, parseAmount(previousBalance)),
  }
  return [
    {
      ...row,
      ...arrearsAndExcess,
      adjustment,
      current,
      net,
      late,
      consumption: sumPosition(getLines('Electricity'), 5),
      charges,
    },
  ]
}

const createTotalledColumn = (key: FigureKey | 'pmt' | 'balance', label: string) =>
  amountColumn<ReportRow>(key, label, undefined, { total: true })

/**
 * Repeated names get one column, at the place of their first occurrence. The `item.` prefix keeps
 * a charge called `net`, for example, from sharing a key with the fixed column.
 */
export const createReportColumns = (itemNames: readonly string[]): Column<ReportRow>[] => [
  { key: 'flat_no', label: LANG.FLAT_NO_LABEL },
  createTotalledColumn('arrears', LANG.ARREARS),
  createTotalledColumn('adjustment', LANG.BILL_ADJUSTMENT),
  createTotalledColumn('excess', LANG.EXCESS_PAID),
  createTotalledColumn('consumption', LANG.CONSUMPTION),
  ...[...new Set(itemNames)].map((name) =>
    amountColumn<ReportRow>(`item.${name}`, name, (row) => row.charges[name], { total: true }),
  ),
  createTotalledColumn('current', LANG.CURRENT_AMOUNT),
  createTotalledColumn('late', LANG.LATE_PAYMENT),
  createTotalledColumn('net', LANG.NET_AMOUNT),
  createTotalledColumn('pmt', LANG.PAYMENT),
  createTotalledColumn('balance', LANG.BALANCE),
]
