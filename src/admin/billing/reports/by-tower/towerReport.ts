import { parseJsonObject, parseJsonList } from '@/common/format/decoded'
import { parseAmount, sumAmounts, type Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import type { Column } from '@/common/ui/lists/Column'

export interface ReportedBill {
  flat_no: string
  /** JSON text: by section, its lines, each a list of values whose places give their meaning. */
  bill?: string | null
  pmt?: Amount
  balance?: Amount
}

type Figure = 'arrears' | 'adjustment' | 'excess' | 'consumption' | 'current' | 'late' | 'net'

export type ReportRow = Omit<ReportedBill, 'bill'> &
  Partial<Record<Figure, Amount>> & { charges: Record<string, Amount> }

type Line = readonly Amount[]

/** A bill without a breakdown has no row. Lines of one kind are added, so that a row agrees with the totals. */
export function reportRow({ bill, ...row }: ReportedBill): ReportRow[] {
  const sections = parseJsonObject<Record<string, unknown>>(bill)
  if (!sections) return []
  const linesOf = (name: string) =>
    parseJsonList(sections[name]).filter((line): line is Line => Array.isArray(line) && line.length > 0)
  const added = (lines: Line[], place: number) =>
    lines.length ? sumAmounts(lines.map((line) => line.at(place))) : undefined

  const summary = linesOf('Summary')
  const [before, adjustment, current, net, late] = [2, 3, 4, 5, 10].map((place) => added(summary, place))
  const charged = Object.keys(sections)
    .filter((name) => name !== 'Summary' && name !== 'Payment')
    .flatMap(linesOf)
  const charges = Object.fromEntries(
    charged.map(([name]) => [
      name,
      added(
        charged.filter((line) => line[0] === name),
        -1,
      ),
    ]),
  )
  const carried = { arrears: Math.max(0, parseAmount(before)), excess: Math.min(0, parseAmount(before)) }
  return [
    { ...row, ...carried, adjustment, current, net, late, consumption: added(linesOf('Electricity'), 5), charges },
  ]
}

const totalled = (key: Figure | 'pmt' | 'balance', label: string) =>
  amountColumn<ReportRow>(key, label, undefined, { total: true })

export const reportColumns = (itemNames: readonly string[]): Column<ReportRow>[] => [
  { key: 'flat_no', label: LANG.FLAT_NO_LABEL },
  totalled('arrears', LANG.ARREARS),
  totalled('adjustment', LANG.BILL_ADJUSTMENT),
  totalled('excess', LANG.EXCESS_PAID),
  totalled('consumption', LANG.CONSUMPTION),
  ...[...new Set(itemNames)].map((name) =>
    amountColumn<ReportRow>(`item.${name}`, name, (row) => row.charges[name], { total: true }),
  ),
  totalled('current', LANG.CURRENT_AMOUNT),
  totalled('late', LANG.LATE_PAYMENT),
  totalled('net', LANG.NET_AMOUNT),
  totalled('pmt', LANG.PAYMENT),
  totalled('balance', LANG.BALANCE),
]
