import { fullmonthyear } from '@/common/format/billingMonths'
import { sumAmounts, type Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import type { Column } from '@/common/ui/lists/Column'

type BillField = 'opening' | 'closing' | 'ot_dbt_total' | 'pmt_tamt' | 'pmt_ttax' | 'ot_crt_tamt' | 'ot_crt_ttax'

interface CycleFigures {
  bill?: Partial<Record<BillField, Amount>>
  charges?: Record<string, { cur_total?: Amount } | undefined>
}

/** The figures by unit number and billing month. */
export type StatementsByUnit = Record<string, Record<string, CycleFigures | undefined>>

export interface UnitStatementRow {
  unit: string
  /** Missing in the row with a unit's totals. */
  cycle?: string
  /** In the row with a unit's totals, both balances are 0 if the unit has no bills. Otherwise, they are missing. */
  opening?: Amount
  closing?: Amount
  otChargeTotal: number
  rechargeCredit: number
  /** By charge id. */
  chargesTotal: Record<string, number>
}

const LAST_IGNORED_CYCLE = '201703'

function createStatementRow(unit: string, cycles: readonly CycleFigures[]): UnitStatementRow {
  const ids = new Set(cycles.flatMap(({ charges }) => Object.keys(charges ?? {})))
  const sumCharge = (id: string) => sumAmounts(cycles.map(({ charges }) => charges?.[id]?.cur_total))
  const sumBillFields = (...fields: BillField[]) =>
    sumAmounts(cycles.flatMap(({ bill }) => fields.map((field) => bill?.[field])))
  return {
    unit,
    otChargeTotal: sumBillFields('ot_dbt_total'),
    rechargeCredit: sumBillFields('pmt_tamt', 'pmt_ttax', 'ot_crt_tamt', 'ot_crt_ttax'),
    chargesTotal: Object.fromEntries([...ids].map((id) => [id, sumCharge(id)])),
  }
}

/** Returns a row for each cycle of a unit, followed by a row with the unit's totals. */
export const createUnitStatementRows = (soa: StatementsByUnit): UnitStatementRow[] =>
  Object.entries(soa).flatMap(([unit, unitCycles]) => {
    const includedCycles = Object.entries(unitCycles ?? {}).flatMap(([cycle, figures]) =>
      /^\d{6}$/.test(cycle) && cycle > LAST_IGNORED_CYCLE && figures ? [{ cycle, ...figures }] : [],
    )
    const rows = includedCycles.map((cycleFigures) => ({
      ...createStatementRow(unit, [cycleFigures]),
      cycle: cycleFigures.cycle,
      opening: cycleFigures.bill?.opening,
      closing: cycleFigures.bill?.closing,
    }))
    const zeroBalances = !includedCycles.some(({ bill }) => bill) && { opening: 0, closing: 0 }
    return [...rows, { ...createStatementRow(unit, includedCycles), ...zeroBalances }]
  })

const createBalanceColumn = (key: 'opening' | 'closing', label: string): Column<UnitStatementRow> => {
  const column = amountColumn<UnitStatementRow>(key, label)
  return { ...column, text: (row) => (row.cycle || row[key] != null ? column.text!(row) : '-') }
}

/** The person can't sort the rows, so that a unit's totals stay below its cycles. */
export const createUnitStatementColumns = (
  charges: readonly { id: number; name: string }[],
  rows: readonly UnitStatementRow[],
): Column<UnitStatementRow>[] =>
  [
    { key: 'unit', label: LANG.FLAT_NO } as const,
    {
      key: 'cycle',
      label: LANG.BILL_MONTH,
      text: ({ cycle }: UnitStatementRow) => (cycle ? fullmonthyear(cycle) : LANG.TOTAL),
    },
    createBalanceColumn('opening', LANG.OPENING_BALANCE),
    ...charges.map(({ id, name }) =>
      amountColumn<UnitStatementRow>(`charge.${id}`, name, (row) => row.chargesTotal[id] ?? 0, {
        hidden: !rows.some((row) => id in row.chargesTotal),
      }),
    ),
    amountColumn<UnitStatementRow>('otChargeTotal', LANG.OTHER_CHARGES),
    amountColumn<UnitStatementRow>('rechargeCredit', LANG.RECHARGES_CREDITS),
    createBalanceColumn('closing', LANG.CLOSING_BALANCE),
  ].map((column) => ({ ...column, sort: false }))
