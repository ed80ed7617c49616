// The monthly summary as most societies get it, with a total under every amount.
import type { Charge } from '@/admin/books/charge'
import { formatDate } from '@/common/format/dates'
import { parseAmount, sumAmounts } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { isFlagSet } from '@/common/society/records'
import { getSlots, type Figures, type SummaryRow } from './reportRow'
import {
  figure,
  figuresOf,
  GST_PARTS,
  headingOf,
  inReportOrder,
  INVOICE_COLUMN,
  isMetered,
  isReported,
  METER_COLUMNS,
  negated,
  summed,
  taxColumns,
  taxSummary,
  totalCharges,
  unitColumns,
  type Of,
  type SummaryColumn,
} from './summaryCells'

/** The first billing month under GST. */
const monthGST = '201707'

const SERVICE_TAX_PARTS = {
  service_tax: LANG.CHARGE_SERVICE_TAX,
  SBC: LANG.CHARGE_SBCC,
  KKC: LANG.CHARGE_KKC,
  ttax: LANG.CHARGE_TOTAL_TAX,
}

const summedUnrounded = (key: string, label: string, of: Of) => summed(key, label, of, of)

const START_COLUMN: SummaryColumn = {
  key: 'maint_start_date',
  label: LANG.MAINTENANCE_CHARGED_FROM,
  text: (row) => formatDate(row.maint_start_date) || '-',
}

/** The row's electricity charge of a kind. */
type ChargeOf = (row: SummaryRow) => Charge | undefined

const reading = (key: string, label: string, chargeOf: ChargeOf, end: 'prev' | 'curr'): SummaryColumn => ({
  key,
  label,
  numeric: true,
  text: (row) => String(row.readings ? (row.readings[chargeOf(row)?.id ?? 0]?.[end] ?? '') : 0),
  total: (rows) => (rows.some(({ readings }) => readings) ? '-' : ''),
})

function electricityColumns(charges: readonly Charge[]): SummaryColumn[] {
  /** The last one that the bill has: an earlier month was billed by an earlier tariff. */
  function lastOf(isKind: (kind: string) => boolean): ChargeOf {
    const ofKind = charges.filter(({ unit_column }) => isKind(unit_column ?? ''))
    return (row) => ofKind.findLast((charge) => figuresOf(row, charge)) ?? ofKind.at(-1)
  }
  const grid = lastOf((kind) => kind === 'GRID')
  const dg = lastOf((kind) => kind === 'DG')
  const load = lastOf((kind) => kind.includes('GRID-LOAD'))
  const of = (chargeOf: ChargeOf, name: keyof Figures) => (row: SummaryRow) => figure(chargeOf(row), name)(row)
  const withLoad = (name: keyof Figures) => (row: SummaryRow) =>
    figuresOf(row, grid(row)) ? sumAmounts([of(grid, name)(row), of(load, name)(row)]) : 0
  const allThree = (row: SummaryRow) => {
    const parts = [grid, load, dg].map((chargeOf) => figuresOf(row, chargeOf(row)))
    return parts.every(Boolean) ? sumAmounts(parts.map((part) => part?.tamt)) : 0
  }
  return [
    reading('grid.prev', LANG.OPENING_GRID, grid, 'prev'),
    reading('dg.prev', LANG.OPENING_DG, dg, 'prev'),
    reading('grid.curr', LANG.CLOSING_GRID, grid, 'curr'),
    reading('dg.curr', LANG.CLOSING_DG, dg, 'curr'),
    summedUnrounded('grid.net', LANG.NET_GRID, of(grid, 'unit_consumed')),
    summedUnrounded('dg.net', LANG.NET_DG, of(dg, 'unit_consumed')),
    summed('grid.amt', LANG.SUMMARY_GRID_CHARGES, of(grid, 'amt')),
    summed('grid.fixed', LANG.SUMMARY_GRID_FIXED_CHARGES, of(load, 'amt')),
    summedUnrounded('grid.duty', LANG.GRID_ED_AND_RG, withLoad('ED & REG Charges')),
    summed('grid.gross', LANG.GRID_GROSS_CHARGES, withLoad('tamt')),
    summed('dg.gross', LANG.SUMMARY_DG_CHARGES, of(dg, 'tamt')),
    summed('electricity', LANG.TOTAL_ELECTRICITY_CHARGES, allThree),
  ]
}

function advanceColumns(charge: Charge): SummaryColumn[] {
  if (!isFlagSet(charge.is_advance)) return []
  const deducted: Of = (row) => parseAmount(row.advance_charge?.[charge.id]?.current_deducted_amt) || undefined
  const balance: Of = ({ advance_charge }) => advance_charge && parseAmount(advance_charge[charge.id]?.balance_amt)
  const opening: Of = (row) => deducted(row) && sumAmounts([deducted(row), balance(row)])
  return [
    summed(`${charge.id}.opening`, headingOf(LANG.CHARGE_ADVANCE_OPENING, charge), opening),
    summed(`${charge.id}.deducted`, headingOf(LANG.CHARGE_ADVANCE_DEDUCTED, charge), deducted),
    summed(`${charge.id}.balance`, headingOf(LANG.CHARGE_ADVANCE_BALANCE, charge), balance),
  ]
}

const chargeColumns = (charge: Charge, month: string) => [
  summedUnrounded(`${charge.id}.amt`, charge.name ?? '', figure(charge, 'amt')),
  ...taxColumns(charge, month < monthGST ? SERVICE_TAX_PARTS : GST_PARTS, summed),
  ...advanceColumns(charge),
]

const toRecover: Of = (row) =>
  taxSummary(row).balance > 0 ? 0 : Math.max(0, sumAmounts([row.opn_ttax, row.bill?.cur_tax]))

const CLOSING_COLUMNS: SummaryColumn[] = [
  summed(
    'tax',
    LANG.TOTAL_TAX,
    (row) => parseAmount(row.bill?.cur_tax),
    (row) => parseAmount(row.cur_tax),
  ),
  summed('tax.advance', LANG.TAX_ADVANCE, negated('opn_ttax')),
  summed('tax.adjusted', LANG.TAX_ADJUSTED, (row) => taxSummary(row).adjusted),
  summed('tax.recover', LANG.TO_RECOVERED, toRecover),
  summed('tax.forward', LANG.TO_CARRY_FORWARD, (row) => taxSummary(row).balance),
  summed('charges', LANG.TOTAL_CHARGES, (row) => sumAmounts([totalCharges(row), -parseAmount(row.ot_dbt_tamt)])),
  summed('opening', LANG.OPENING_BALANCE, negated('opn_tamt')),
  summed('recharge', LANG.SUMMARY_RECHARGE, negated('pmt_tamt')),
  summed('debits', LANG.DR, (row) => parseAmount(row.ot_dbt_tamt)),
  summed('credits', LANG.CR, (row) => parseAmount(row.ot_crt_tamt)),
  summed('total', LANG.TOTAL, negated('net_bal_tamt')),
  { key: 'side', label: 'Dr/Cr', text: (row) => (parseAmount(row.net_bal_tamt) > 0 ? ' (Dr)' : ' (Cr)'), total: '-' },
  INVOICE_COLUMN,
  { key: 'parking', label: LANG.PARKING_NO, text: (row) => getSlots(row.services_data) },
]

export function standardColumns(billCharges: readonly Charge[], month: string): SummaryColumn[] {
  const charges = inReportOrder(billCharges)
  const particulars = [...unitColumns(LANG.FLAT_TYPES), START_COLUMN, ...METER_COLUMNS]
  const listed = charges.filter((charge) => !isMetered(charge) && isReported(charge))
  return [
    // The first column's foot holds the word "Total".
    ...particulars.map((column, at) => (at ? { ...column, total: '-' } : column)),
    ...electricityColumns(charges),
    ...listed.flatMap((charge) => chargeColumns(charge, month)),
    ...CLOSING_COLUMNS,
  ]
}
