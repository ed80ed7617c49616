// What the two layouts of the monthly summary share.
import type { Charge } from '@/admin/books/charge'
import { getFinalTaxInSummary, getFinalTotalSummary } from '@/admin/services/billTax'
import { parseAmount, formatMoney, roundAmount, sumAmounts, type Amount } from '@/common/format/money'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import type { Column } from '@/common/ui/lists/Column'
import type { Figures, SummaryRow } from './reportRow'

export type SummaryColumn = Column<SummaryRow>

export type Of = (row: SummaryRow) => Amount

/** Makes an amount column that has no total. A missing amount stays blank. */
export type AmountCell = (key: string, label: string, of: Of) => SummaryColumn

export const inReportOrder = (charges: readonly Charge[]) =>
  charges.toSorted((one, other) => parseAmount(one.report_order) - parseAmount(other.report_order))

export const isReported = ({ report_order }: Charge) => String(report_order) !== '0'

export const isTaxable = ({ tax_id }: Charge) => Boolean(Number(tax_id))

export const isMetered = ({ unit_column }: Charge) => unit_column === 'GRID' || unit_column === 'DG'

/** A heading that names its charge by the first word. */
export const headingOf = (text: string, { name }: Charge) => fill(text, { charge: (name ?? '').split(' ')[0]! })

export const figuresOf = (row: SummaryRow, charge?: Charge): Figures | undefined => charge && row.bill?.[charge.id]?.cur

export const figure = (charge: Charge | undefined, name: keyof Figures) => (row: SummaryRow) =>
  parseAmount(figuresOf(row, charge)?.[name])

export const negated = (field: 'opn_ttax' | 'opn_tamt' | 'pmt_tamt' | 'net_bal_tamt') => (row: SummaryRow) =>
  -parseAmount(row[field])

export const taxSummary = (row: SummaryRow) => getFinalTaxInSummary(parseAmount(row.opn_ttax), parseAmount(row.cur_tax))

export const totalCharges = (row: SummaryRow) =>
  getFinalTotalSummary(parseAmount(row.opn_ttax), parseAmount(row.cur_tax), parseAmount(row.grs_total))

export const GST_PARTS = { CGST: LANG.CHARGE_CGST_TAX, SGST: LANG.CHARGE_SGST, ttax: LANG.CHARGE_TOTAL_TAX }

/** A tax of 0 is left blank; a charge that the bill lacks shows 0. */
export function taxColumns(charge: Charge, parts: Partial<Record<keyof Figures, string>>, cell: AmountCell) {
  if (!isTaxable(charge)) return []
  return Object.entries(parts).map(([part, heading]) =>
    cell(`${charge.id}.${part}`, headingOf(heading, charge), (row) => {
      const figures = figuresOf(row, charge)
      return figures ? parseAmount(figures[part as keyof Figures]) || undefined : 0
    }),
  )
}

/** With a total: of the cells as they are shown, or of what `summand` gives. */
export function summed(key: string, label: string, of: Of, summand?: Of): SummaryColumn {
  function total(rows: readonly SummaryRow[]): string {
    const values = rows.map(summand ?? of).filter((value) => value !== undefined)
    if (!values.length) return ''
    return formatMoney(sumAmounts(summand ? values : values.map((value) => roundAmount(value))))
  }
  return amountColumn(key, label, of, { total })
}

const orDash = (key: 'serial_no' | 'sap_code' | 'gstin_no', label: string): SummaryColumn => ({
  key,
  label,
  text: (row) => String(row[key] || '-'),
})

export const unitColumns = (categoryLabel: string): SummaryColumn[] => [
  orDash('serial_no', LANG.SERIAL_SHORT),
  { key: 'display_unit_no', label: LANG.UNIT_NO, pinned: true },
  { key: 'name', label: LANG.NAME },
  orDash('sap_code', LANG.SAP_CODE),
  orDash('gstin_no', LANG.GST_NO),
  { key: 'flat_catg', label: categoryLabel },
  { key: 'size_sf', label: LANG.TOTAL_AREA, numeric: true },
]

export const METER_COLUMNS: SummaryColumn[] = [
  { key: 'grid_meter_no', label: LANG.METER_NO },
  { key: 'grid_demand_load', label: LANG.LOAD_KW, numeric: true },
]

export const INVOICE_COLUMN: SummaryColumn = { key: 'bill_no', label: LANG.INVOICE_NO }
