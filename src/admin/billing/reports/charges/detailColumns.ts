// Columns for the bills, payments, or credit and debit notes of a period. In a report on one unit, each record has a
// row. In a report on many units, each unit has one row with its sums.
import type { Charge } from '@/admin/books/charge'
import { formatDate } from '@/common/format/dates'
import { parseAmount, formatMoney, sumAmounts } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import type { Column } from '@/common/ui/lists/Column'
import { getDisplayUnit } from '../selection'
import type { ReportMetadata } from './reportRequests'
import type { ChargeFigures, ReportRow, FigureKind } from './reportRow'
import { isTaxable } from './summaryColumns'

type ReportColumn = Column<ReportRow>
type GetFigures = (row: ReportRow) => ChargeFigures | undefined

const TAX_LABELS = { service_tax: LANG.SERVICE_TAX, SBC: 'SBC', KKC: 'KKC', SGST: LANG.SGST, CGST: LANG.CGST }
type TaxKey = keyof typeof TAX_LABELS

const SERVICE_TAXES: TaxKey[] = ['service_tax', 'SBC', 'KKC']
const GST_TAXES: TaxKey[] = ['SGST', 'CGST']
const FIGURE_KIND_LABELS = { cur: LANG.BILLED, rec: LANG.RECEIVED }

/** Returns `defaultTaxes` (GST or the older service taxes). Adds `otherTaxes` if a figure contains one of them. */
function getShownTaxes(figures: (ChargeFigures | undefined)[], defaultTaxes: TaxKey[], otherTaxes: TaxKey[]): TaxKey[] {
  return figures.some((one) => otherTaxes.some((tax) => parseAmount(one?.[tax])))
    ? [...defaultTaxes, ...otherTaxes]
    : defaultTaxes
}

/** Creates a column for the charge's amount and one for each tax. Rows without this charge show a dash. */
function createChargeColumns(
  key: string,
  label: string,
  taxes: TaxKey[],
  getFigures: GetFigures,
  getTotal?: (name: keyof ChargeFigures) => string,
) {
  return (['tamt', ...taxes] as const).map((figureKey): ReportColumn => {
    const formatFigure = (row: ReportRow, grouped: boolean) =>
      getFigures(row) ? formatMoney(getFigures(row)?.[figureKey], { grouped }) : '-'
    return {
      key: `${key}.${figureKey}`,
      label: figureKey === 'tamt' ? label : TAX_LABELS[figureKey],
      numeric: true,
      text: (row) => formatFigure(row, true),
      exportValue: (row) => formatFigure(row, false),
      sort: (row) => parseAmount(getFigures(row)?.[figureKey]),
      total: getTotal?.(figureKey),
    }
  })
}

const createUnitColumn = (label: string): ReportColumn => ({
  key: 'unit',
  label,
  text: (row) => String(row.display_unit_no || getDisplayUnit(row.unitNo ?? row.flat_no)),
})

const createDateColumn = (getDate: (row: ReportRow) => string | undefined): ReportColumn => ({
  key: 'date',
  label: LANG.DATE,
  text: (row) => formatDate(getDate(row)),
  sort: getDate,
})

export function createSingleUnitColumns(charges: readonly Charge[], rows: readonly ReportRow[]): ReportColumn[] {
  const createFiguresGetter =
    ({ id }: Charge) =>
    (row: ReportRow) =>
      row.item_payment ? row.item_payment[id]?.rec : row.bill?.[id]?.cur
  const getTaxes = (charge: Charge) =>
    isTaxable(charge) ? getShownTaxes(rows.map(createFiguresGetter(charge)), SERVICE_TAXES, GST_TAXES) : []
  return [
    createUnitColumn(LANG.UNIT),
    createDateColumn((row) => (row.item_payment ? row.transaction_date : row.bill_due_date)),
    ...charges.flatMap((charge) =>
      createChargeColumns(String(charge.id), charge.name ?? '', getTaxes(charge), createFiguresGetter(charge)),
    ),
  ]
}

function createBalanceColumn(key: 'opn_amt' | 'bal_amt', label: string, rows: readonly ReportRow[]): ReportColumn {
  const getBalance = (row: ReportRow) => parseAmount(row.currentCharges?.[key])
  const formatBalance = (row: ReportRow, grouped: boolean) =>
    `${formatMoney(Math.abs(getBalance(row)), { grouped })} ${getBalance(row) > 0 ? LANG.IN_DEBIT : LANG.IN_CREDIT}`
  return {
    key,
    label,
    numeric: true,
    text: (row) => formatBalance(row, true),
    exportValue: (row) => formatBalance(row, false),
    sort: getBalance,
    total: formatMoney(sumAmounts(rows.map(getBalance))),
  }
}

/** If the rows contain both billed and received amounts, each charge gets separate columns for them. */
export function createManyUnitsColumns(
  { billCharges = [], sum: totals }: ReportMetadata,
  rows: readonly ReportRow[],
  mainKind: FigureKind,
) {
  const createFiguresGetter =
    ({ id }: Charge, kind: FigureKind) =>
    (row: ReportRow) =>
      row.currentCharges?.[id]?.[kind]
  const kindsInRows = (['cur', 'rec'] as const).filter((kind) =>
    billCharges.some((charge) => rows.some(createFiguresGetter(charge, kind))),
  )
  const kinds = kindsInRows.length ? kindsInRows : [mainKind]

  function createFigureKindColumns(charge: Charge, kind: FigureKind): ReportColumn[] {
    const total = kinds.length === 1 || kind === mainKind ? totals?.[charge.id] : undefined
    const label = kinds.length === 1 ? (charge.name ?? '') : `${charge.name ?? ''} (${FIGURE_KIND_LABELS[kind]})`
    const taxes = isTaxable(charge)
      ? getShownTaxes([total, ...rows.map(createFiguresGetter(charge, kind))], GST_TAXES, SERVICE_TAXES)
      : []
    const formatTotal = (name: keyof ChargeFigures) => (total ? formatMoney(total[name], { decimals: 3 }) : '-')
    return createChargeColumns(`${charge.id}.${kind}`, label, taxes, createFiguresGetter(charge, kind), formatTotal)
  }
  return [
    createUnitColumn(LANG.UNIT),
    ...billCharges.flatMap((charge) => kinds.flatMap((kind) => createFigureKindColumns(charge, kind))),
    createBalanceColumn('opn_amt', LANG.OPENING_BALANCE, rows),
    createBalanceColumn('bal_amt', LANG.CLOSING_BALANCE, rows),
  ]
}

/** The columns for the credit or debit notes of one unit. */
export const col: ReportColumn[] = [
  createUnitColumn(LANG.UNIT_NO),
  createDateColumn((row) => row.transaction_date),
  amountColumn('amount', LANG.AMOUNT),
  { key: 'remarks', label: LANG.REMARKS, wide: true },
]

/** The columns for the credit or debit notes of many units. */
export const colAll: ReportColumn[] = [
  createUnitColumn(LANG.UNIT_NO),
  { key: 'name', label: LANG.NAME },
  amountColumn('amount', LANG.AMOUNT),
]
