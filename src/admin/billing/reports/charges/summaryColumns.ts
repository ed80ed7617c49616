// Columns and calculations for both layouts of the monthly summary.
import type { Charge } from '@/admin/books/charge'
import { getFinalTaxInSummary, getFinalTotalSummary } from '@/admin/services/billTax'
import { parseAmount, formatMoney, roundAmount, sumAmounts, type Amount } from '@/common/format/money'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import type { Column } from '@/common/ui/lists/Column'
import type { ReportChargeAmounts, SummaryRow } from './reportRow'

export type SummaryColumn = Column<SummaryRow>

export type GetAmount = (row: SummaryRow) => Amount

/** Creates an amount column. A missing amount is shown as an empty cell. */
export type CreateAmountColumn = (key: string, label: string, getAmount: GetAmount) => SummaryColumn

export const sortByReportOrder = (charges: readonly Charge[]) =>
  charges.toSorted((one, other) => parseAmount(one.report_order) - parseAmount(other.report_order))

export const isReported = ({ report_order }: Charge) => String(report_order) !== '0'

export const isTaxable = ({ tax_id }: Charge) => Boolean(Number(tax_id))

export const isMetered = ({ unit_column }: Charge) => unit_column === 'GRID' || unit_column === 'DG'

export const formatChargeHeading = (text: string, { name }: Charge) =>
  insertValues(text, { charge: (name ?? '').split(' ')[0]! })

export const getChargeAmounts = (row: SummaryRow, charge?: Charge): ReportChargeAmounts | undefined =>
  charge && row.bill?.[charge.id]?.cur

export const createChargeAmountGetter =
  (charge: Charge | undefined, amountKey: keyof ReportChargeAmounts) => (row: SummaryRow) =>
    parseAmount(getChargeAmounts(row, charge)?.[amountKey])

export const createNegatedAmountGetter =
  (field: 'opn_ttax' | 'opn_tamt' | 'pmt_tamt' | 'net_bal_tamt') => (row: SummaryRow) =>
    -parseAmount(row[field])

export const getTaxSummary = (row: SummaryRow) =>
  getFinalTaxInSummary(parseAmount(row.opn_ttax), parseAmount(row.cur_tax))

export const getTotalCharges = (row: SummaryRow) =>
  getFinalTotalSummary(parseAmount(row.opn_ttax), parseAmount(row.cur_tax), parseAmount(row.grs_total))

export const GST_HEADINGS = { CGST: LANG.CHARGE_CGST_TAX, SGST: LANG.CHARGE_SGST, ttax: LANG.CHARGE_TOTAL_TAX }

/** If the tax is 0, the cell is empty. A 0 in the cell means that the bill doesn't contain the charge. */
export function createTaxColumns(
  charge: Charge,
  headings: Partial<Record<keyof ReportChargeAmounts, string>>,
  createColumn: CreateAmountColumn,
) {
  if (!isTaxable(charge)) return []
  return Object.entries(headings).map(([taxKey, heading]) =>
    createColumn(`${charge.id}.${taxKey}`, formatChargeHeading(heading, charge), (row) => {
      const chargeAmounts = getChargeAmounts(row, charge)
      return chargeAmounts ? parseAmount(chargeAmounts[taxKey as keyof ReportChargeAmounts]) || undefined : 0
    }),
  )
}

/**
 * Creates a column with a total. If `getSummand` is given, the total is the sum of the exact amounts that `getSummand`
 * returns. Otherwise, it is the sum of the column's rounded amounts.
 */
export function createTotalledColumn(
  key: string,
  label: string,
  getAmount: GetAmount,
  getSummand?: GetAmount,
): SummaryColumn {
  function total(rows: readonly SummaryRow[]): string {
    const values = rows.map(getSummand ?? getAmount).filter((value) => value !== undefined)
    if (!values.length) return ''
    return formatMoney(sumAmounts(getSummand ? values : values.map((value) => roundAmount(value))))
  }
  return amountColumn(key, label, getAmount, { total })
}

const createTextOrDashColumn = (key: 'serial_no' | 'sap_code' | 'gstin_no', label: string): SummaryColumn => ({
  key,
  label,
  text: (row) => String(row[key] || '-'),
})

export const createUnitColumns = (categoryLabel: string): SummaryColumn[] => [
  createTextOrDashColumn('serial_no', LANG.SERIAL_SHORT),
  { key: 'display_unit_no', label: LANG.UNIT_NO, pinned: true },
  { key: 'name', label: LANG.NAME },
  createTextOrDashColumn('sap_code', LANG.SAP_CODE),
  createTextOrDashColumn('gstin_no', LANG.GST_NO),
  { key: 'flat_catg', label: categoryLabel },
  { key: 'size_sf', label: LANG.TOTAL_AREA, numeric: true },
]

export const METER_COLUMNS: SummaryColumn[] = [
  { key: 'grid_meter_no', label: LANG.METER_NO },
  { key: 'grid_demand_load', label: LANG.LOAD_KW, numeric: true },
]

export const INVOICE_COLUMN: SummaryColumn = { key: 'bill_no', label: LANG.INVOICE_NO }
