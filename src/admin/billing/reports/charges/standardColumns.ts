// The monthly summary for societies without a layout of their own in `societyColumns.ts`.
import type { Charge } from '@/admin/books/charge'
import { formatDate } from '@/common/format/dates'
import { parseAmount, sumAmounts } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { isFlagSet } from '@/common/society/records'
import { getSlots, type ReportChargeAmounts, type SummaryRow } from './reportRow'
import {
  createChargeAmountGetter,
  getChargeAmounts,
  GST_HEADINGS,
  formatChargeHeading,
  sortByReportOrder,
  INVOICE_COLUMN,
  isMetered,
  isReported,
  METER_COLUMNS,
  createNegatedAmountGetter,
  createTotalledColumn,
  createTaxColumns,
  getTaxSummary,
  getTotalCharges,
  createUnitColumns,
  type GetAmount,
  type SummaryColumn,
} from './summaryColumns'

/** The first billing month under GST. */
const monthGST = '201707'

const SERVICE_TAX_HEADINGS = {
  service_tax: LANG.CHARGE_SERVICE_TAX,
  SBC: LANG.CHARGE_SBCC,
  KKC: LANG.CHARGE_KKC,
  ttax: LANG.CHARGE_TOTAL_TAX,
}

/** Creates a column whose total adds up the exact amounts, not the rounded amounts that the cells show. */
const createExactTotalColumn = (key: string, label: string, getAmount: GetAmount) =>
  createTotalledColumn(key, label, getAmount, getAmount)

const START_DATE_COLUMN: SummaryColumn = {
  key: 'maint_start_date',
  label: LANG.MAINTENANCE_CHARGED_FROM,
  text: (row) => formatDate(row.maint_start_date) || '-',
}

/** Finds the row's electricity charge of one type, for example the grid charge. */
type FindCharge = (row: SummaryRow) => Charge | undefined

const createReadingColumn = (
  key: string,
  label: string,
  findCharge: FindCharge,
  readingKey: 'prev' | 'curr',
): SummaryColumn => ({
  key,
  label,
  numeric: true,
  text: (row) => String(row.readings ? (row.readings[findCharge(row)?.id ?? 0]?.[readingKey] ?? '') : 0),
  total: (rows) => (rows.some(({ readings }) => readings) ? '-' : ''),
})

function createElectricityColumns(charges: readonly Charge[]): SummaryColumn[] {
  /**
   * Finds the charge for which the row has amounts. There can be several of one kind, because outdated charges stay in
   * the list.
   */
  function createChargeFinder(isMatchingUnitColumn: (kind: string) => boolean): FindCharge {
    const matchingCharges = charges.filter(({ unit_column }) => isMatchingUnitColumn(unit_column ?? ''))
    return (row) => matchingCharges.findLast((charge) => getChargeAmounts(row, charge)) ?? matchingCharges.at(-1)
  }
  const findGridCharge = createChargeFinder((kind) => kind === 'GRID')
  const findDgCharge = createChargeFinder((kind) => kind === 'DG')
  const findLoadCharge = createChargeFinder((kind) => kind.includes('GRID-LOAD'))
  const createAmountGetter = (findCharge: FindCharge, amountKey: keyof ReportChargeAmounts) => (row: SummaryRow) =>
    createChargeAmountGetter(findCharge(row), amountKey)(row)
  const createGridAndLoadSumGetter = (amountKey: keyof ReportChargeAmounts) => (row: SummaryRow) =>
    getChargeAmounts(row, findGridCharge(row))
      ? sumAmounts([
          createAmountGetter(findGridCharge, amountKey)(row),
          createAmountGetter(findLoadCharge, amountKey)(row),
        ])
      : 0
  const getElectricityTotal = (row: SummaryRow) => {
    const electricityAmounts = [findGridCharge, findLoadCharge, findDgCharge].map((findCharge) =>
      getChargeAmounts(row, findCharge(row)),
    )
    return electricityAmounts.every(Boolean)
      ? sumAmounts(electricityAmounts.map((chargeAmounts) => chargeAmounts?.tamt))
      : 0
  }
  return [
    createReadingColumn('grid.prev', LANG.OPENING_GRID, findGridCharge, 'prev'),
    createReadingColumn('dg.prev', LANG.OPENING_DG, findDgCharge, 'prev'),
    createReadingColumn('grid.curr', LANG.CLOSING_GRID, findGridCharge, 'curr'),
    createReadingColumn('dg.curr', LANG.CLOSING_DG, findDgCharge, 'curr'),
    createExactTotalColumn('grid.net', LANG.NET_GRID, createAmountGetter(findGridCharge, 'unit_consumed')),
    createExactTotalColumn('dg.net', LANG.NET_DG, createAmountGetter(findDgCharge, 'unit_consumed')),
    createTotalledColumn('grid.amt', LANG.SUMMARY_GRID_CHARGES, createAmountGetter(findGridCharge, 'amt')),
    createTotalledColumn('grid.fixed', LANG.SUMMARY_GRID_FIXED_CHARGES, createAmountGetter(findLoadCharge, 'amt')),
    createExactTotalColumn('grid.duty', LANG.GRID_ED_AND_RG, createGridAndLoadSumGetter('ED & REG Charges')),
    createTotalledColumn('grid.gross', LANG.GRID_GROSS_CHARGES, createGridAndLoadSumGetter('tamt')),
    createTotalledColumn('dg.gross', LANG.SUMMARY_DG_CHARGES, createAmountGetter(findDgCharge, 'tamt')),
    createTotalledColumn('electricity', LANG.TOTAL_ELECTRICITY_CHARGES, getElectricityTotal),
  ]
}

function createAdvanceColumns(charge: Charge): SummaryColumn[] {
  if (!isFlagSet(charge.is_advance)) return []
  const getDeducted: GetAmount = (row) =>
    parseAmount(row.advance_charge?.[charge.id]?.current_deducted_amt) || undefined
  const getBalance: GetAmount = ({ advance_charge }) =>
    advance_charge && parseAmount(advance_charge[charge.id]?.balance_amt)
  const getOpening: GetAmount = (row) => getDeducted(row) && sumAmounts([getDeducted(row), getBalance(row)])
  return [
    createTotalledColumn(`${charge.id}.opening`, formatChargeHeading(LANG.CHARGE_ADVANCE_OPENING, charge), getOpening),
    createTotalledColumn(
      `${charge.id}.deducted`,
      formatChargeHeading(LANG.CHARGE_ADVANCE_DEDUCTED, charge),
      getDeducted,
    ),
    createTotalledColumn(`${charge.id}.balance`, formatChargeHeading(LANG.CHARGE_ADVANCE_BALANCE, charge), getBalance),
  ]
}

const createChargeColumns = (charge: Charge, month: string) => [
  createExactTotalColumn(`${charge.id}.amt`, charge.name ?? '', createChargeAmountGetter(charge, 'amt')),
  ...createTaxColumns(charge, month < monthGST ? SERVICE_TAX_HEADINGS : GST_HEADINGS, createTotalledColumn),
  ...createAdvanceColumns(charge),
]

const getTaxToRecover: GetAmount = (row) =>
  getTaxSummary(row).balance > 0 ? 0 : Math.max(0, sumAmounts([row.opn_ttax, row.bill?.cur_tax]))

const LAST_COLUMNS: SummaryColumn[] = [
  createTotalledColumn(
    'tax',
    LANG.TOTAL_TAX,
    (row) => parseAmount(row.bill?.cur_tax),
    (row) => parseAmount(row.cur_tax),
  ),
  createTotalledColumn('tax.advance', LANG.TAX_ADVANCE, createNegatedAmountGetter('opn_ttax')),
  createTotalledColumn('tax.adjusted', LANG.TAX_ADJUSTED, (row) => getTaxSummary(row).adjusted),
  createTotalledColumn('tax.recover', LANG.TO_RECOVERED, getTaxToRecover),
  createTotalledColumn('tax.forward', LANG.TO_CARRY_FORWARD, (row) => getTaxSummary(row).balance),
  createTotalledColumn('charges', LANG.TOTAL_CHARGES, (row) =>
    sumAmounts([getTotalCharges(row), -parseAmount(row.ot_dbt_tamt)]),
  ),
  createTotalledColumn('opening', LANG.OPENING_BALANCE, createNegatedAmountGetter('opn_tamt')),
  createTotalledColumn('recharge', LANG.SUMMARY_RECHARGE, createNegatedAmountGetter('pmt_tamt')),
  createTotalledColumn('debits', LANG.DR, (row) => parseAmount(row.ot_dbt_tamt)),
  createTotalledColumn('credits', LANG.CR, (row) => parseAmount(row.ot_crt_tamt)),
  createTotalledColumn('total', LANG.TOTAL, createNegatedAmountGetter('net_bal_tamt')),
  { key: 'side', label: 'Dr/Cr', text: (row) => (parseAmount(row.net_bal_tamt) > 0 ? ' (Dr)' : ' (Cr)'), total: '-' },
  INVOICE_COLUMN,
  { key: 'parking', label: LANG.PARKING_NO, text: (row) => getSlots(row.services_data) },
]

export function createStandardSummaryColumns(billCharges: readonly Charge[], month: string): SummaryColumn[] {
  const charges = sortByReportOrder(billCharges)
  const unitDetailColumns = [...createUnitColumns(LANG.FLAT_TYPES), START_DATE_COLUMN, ...METER_COLUMNS]
  const listedCharges = charges.filter((charge) => !isMetered(charge) && isReported(charge))
  return [
    // The first column has no total, because its cell in the row of totals contains the word "Total".
    ...unitDetailColumns.map((column, at) => (at ? { ...column, total: '-' } : column)),
    ...createElectricityColumns(charges),
    ...listedCharges.flatMap((charge) => createChargeColumns(charge, month)),
    ...LAST_COLUMNS,
  ]
}
