// Bills, payments and notes over a period: those of one unit singly, and those of many added up by unit.
import type { Charge } from '@/admin/books/charge'
import { formatDate } from '@/common/format/dates'
import { parseAmount, formatMoney, sumAmounts } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import type { Column } from '@/common/ui/lists/Column'
import { displayedUnit } from '../selection'
import type { PageFacts } from './reportRequests'
import type { Figures, ReportRow, Side } from './reportRow'
import { isTaxable } from './summaryCells'

type ReportColumn = Column<ReportRow>
type FiguresOf = (row: ReportRow) => Figures | undefined

const TAX_NAMES = { service_tax: LANG.SERVICE_TAX, SBC: 'SBC', KKC: 'KKC', SGST: LANG.SGST, CGST: LANG.CGST }
type Tax = keyof typeof TAX_NAMES

const SERVICE_TAXES: Tax[] = ['service_tax', 'SBC', 'KKC']
const GST: Tax[] = ['SGST', 'CGST']
const SIDE_NAMES = { cur: LANG.BILLED, rec: LANG.RECEIVED }

/** The taxes of the other regime get columns too when any of the figures holds one, so that no tax goes unseen. */
function taxesAmong(figures: (Figures | undefined)[], usual: Tax[], others: Tax[]): Tax[] {
  return figures.some((one) => others.some((tax) => parseAmount(one?.[tax]))) ? [...usual, ...others] : usual
}

/** A charge's amount and its taxes; a dash where the row does not hold the charge. */
function chargeColumns(
  key: string,
  label: string,
  taxes: Tax[],
  of: FiguresOf,
  total?: (name: keyof Figures) => string,
) {
  return (['tamt', ...taxes] as const).map((name): ReportColumn => {
    const written = (row: ReportRow, grouped: boolean) => (of(row) ? formatMoney(of(row)?.[name], { grouped }) : '-')
    return {
      key: `${key}.${name}`,
      label: name === 'tamt' ? label : TAX_NAMES[name],
      numeric: true,
      text: (row) => written(row, true),
      exportValue: (row) => written(row, false),
      sort: (row) => parseAmount(of(row)?.[name]),
      total: total?.(name),
    }
  })
}

const unitColumn = (label: string): ReportColumn => ({
  key: 'unit',
  label,
  text: (row) => String(row.display_unit_no || displayedUnit(row.unitNo ?? row.flat_no)),
})

const dateColumn = (of: (row: ReportRow) => string | undefined): ReportColumn => ({
  key: 'date',
  label: LANG.DATE,
  text: (row) => formatDate(of(row)),
  sort: of,
})

export function unitReportColumns(charges: readonly Charge[], rows: readonly ReportRow[]): ReportColumn[] {
  const of =
    ({ id }: Charge) =>
    (row: ReportRow) =>
      row.item_payment ? row.item_payment[id]?.rec : row.bill?.[id]?.cur
  const taxes = (charge: Charge) => (isTaxable(charge) ? taxesAmong(rows.map(of(charge)), SERVICE_TAXES, GST) : [])
  return [
    unitColumn(LANG.UNIT),
    dateColumn((row) => (row.item_payment ? row.transaction_date : row.bill_due_date)),
    ...charges.flatMap((charge) => chargeColumns(String(charge.id), charge.name ?? '', taxes(charge), of(charge))),
  ]
}

function balanceColumn(key: 'opn_amt' | 'bal_amt', label: string, rows: readonly ReportRow[]): ReportColumn {
  const of = (row: ReportRow) => parseAmount(row.currentCharges?.[key])
  const written = (row: ReportRow, grouped: boolean) =>
    `${formatMoney(Math.abs(of(row)), { grouped })} ${of(row) > 0 ? LANG.IN_DEBIT : LANG.IN_CREDIT}`
  return {
    key,
    label,
    numeric: true,
    text: (row) => written(row, true),
    exportValue: (row) => written(row, false),
    sort: of,
    total: formatMoney(sumAmounts(rows.map(of))),
  }
}

/** Rows may hold both what was billed and what was received: each then gets columns of its own. */
export function manyUnitsColumns({ billCharges = [], sum: totals }: PageFacts, rows: readonly ReportRow[], own: Side) {
  const of =
    ({ id }: Charge, side: Side) =>
    (row: ReportRow) =>
      row.currentCharges?.[id]?.[side]
  const held = (['cur', 'rec'] as const).filter((side) => billCharges.some((charge) => rows.some(of(charge, side))))
  const sides = held.length ? held : [own]

  function columnsOf(charge: Charge, side: Side): ReportColumn[] {
    const total = sides.length === 1 || side === own ? totals?.[charge.id] : undefined
    const label = sides.length === 1 ? (charge.name ?? '') : `${charge.name ?? ''} (${SIDE_NAMES[side]})`
    const taxes = isTaxable(charge) ? taxesAmong([total, ...rows.map(of(charge, side))], GST, SERVICE_TAXES) : []
    const totalOf = (name: keyof Figures) => (total ? formatMoney(total[name], { decimals: 3 }) : '-')
    return chargeColumns(`${charge.id}.${side}`, label, taxes, of(charge, side), totalOf)
  }
  return [
    unitColumn(LANG.UNIT),
    ...billCharges.flatMap((charge) => sides.flatMap((side) => columnsOf(charge, side))),
    balanceColumn('opn_amt', LANG.OPENING_BALANCE, rows),
    balanceColumn('bal_amt', LANG.CLOSING_BALANCE, rows),
  ]
}

/** The notes of one unit. */
export const col: ReportColumn[] = [
  unitColumn(LANG.UNIT_NO),
  dateColumn((row) => row.transaction_date),
  amountColumn('amount', LANG.AMOUNT),
  { key: 'remarks', label: LANG.REMARKS, wide: true },
]

/** The notes of many. */
export const colAll: ReportColumn[] = [
  unitColumn(LANG.UNIT_NO),
  { key: 'name', label: LANG.NAME },
  amountColumn('amount', LANG.AMOUNT),
]
