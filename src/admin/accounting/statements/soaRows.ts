import { fullmonthyear } from '@/common/format/billingMonths'
import { sumAmounts, type Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import type { Column } from '@/common/ui/lists/Column'

type BillFigure = 'opening' | 'closing' | 'ot_dbt_total' | 'pmt_tamt' | 'pmt_ttax' | 'ot_crt_tamt' | 'ot_crt_ttax'

interface CycleFigures {
  bill?: Partial<Record<BillFigure, Amount>>
  charges?: Record<string, { cur_total?: Amount } | undefined>
}

/** By unit number, and within it by billing month. */
export type Soa = Record<string, Record<string, CycleFigures | undefined>>

export interface SoaRow {
  unit: string
  /** Missing in a unit's row of totals. */
  cycle?: string
  /** A row of totals has balances, of 0, only where no bill was counted. */
  opening?: Amount
  closing?: Amount
  otChargeTotal: number
  rechargeCredit: number
  /** By charge id. */
  chargesTotal: Record<string, number>
}

/** Earlier cycles are not part of the statement. */
const COUNTED_AFTER = '201703'

function added(unit: string, cycles: readonly CycleFigures[]): SoaRow {
  const ids = new Set(cycles.flatMap(({ charges }) => Object.keys(charges ?? {})))
  const ofCharge = (id: string) => sumAmounts(cycles.map(({ charges }) => charges?.[id]?.cur_total))
  const ofBills = (...names: BillFigure[]) =>
    sumAmounts(cycles.flatMap(({ bill }) => names.map((name) => bill?.[name])))
  return {
    unit,
    otChargeTotal: ofBills('ot_dbt_total'),
    rechargeCredit: ofBills('pmt_tamt', 'pmt_ttax', 'ot_crt_tamt', 'ot_crt_ttax'),
    chargesTotal: Object.fromEntries([...ids].map((id) => [id, ofCharge(id)])),
  }
}

/** Each unit's cycles, and after them its totals. */
export const soaRows = (soa: Soa): SoaRow[] =>
  Object.entries(soa).flatMap(([unit, all]) => {
    const counted = Object.entries(all ?? {}).flatMap(([cycle, figures]) =>
      /^\d{6}$/.test(cycle) && cycle > COUNTED_AFTER && figures ? [{ cycle, ...figures }] : [],
    )
    const rows = counted.map((one) => ({
      ...added(unit, [one]),
      cycle: one.cycle,
      opening: one.bill?.opening,
      closing: one.bill?.closing,
    }))
    const noBalances = !counted.some(({ bill }) => bill) && { opening: 0, closing: 0 }
    return [...rows, { ...added(unit, counted), ...noBalances }]
  })

const balance = (key: 'opening' | 'closing', label: string): Column<SoaRow> => {
  const column = amountColumn<SoaRow>(key, label)
  return { ...column, text: (row) => (row.cycle || row[key] != null ? column.text!(row) : '-') }
}

/** The order of the rows is the statement, so nothing sorts. A charge that no row has starts hidden. */
export const soaColumns = (
  charges: readonly { id: number; name: string }[],
  rows: readonly SoaRow[],
): Column<SoaRow>[] =>
  [
    { key: 'unit', label: LANG.FLAT_NO } as const,
    { key: 'cycle', label: LANG.BILL_MONTH, text: ({ cycle }: SoaRow) => (cycle ? fullmonthyear(cycle) : LANG.TOTAL) },
    balance('opening', LANG.OPENING_BALANCE),
    ...charges.map(({ id, name }) =>
      amountColumn<SoaRow>(`charge.${id}`, name, (row) => row.chargesTotal[id] ?? 0, {
        hidden: !rows.some((row) => id in row.chargesTotal),
      }),
    ),
    amountColumn<SoaRow>('otChargeTotal', LANG.OTHER_CHARGES),
    amountColumn<SoaRow>('rechargeCredit', LANG.RECHARGES_CREDITS),
    balance('closing', LANG.CLOSING_BALANCE),
  ].map((column) => ({ ...column, sort: false }))
