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
import type { ReportChargeAmounts, ReportRow, AmountKind } from './reportRow'
import { isTaxable } from './summaryColumns'

type ReportColumn = Column<ReportRow>
type GetChargeAmounts = (row: ReportRow) => ReportChargeAmounts | undefined

const TAX_LABELS = { service_tax: LANG.SERVICE_TAX, SBC: 'SBC', KKC: 'KKC', SGST: LANG.SGST, CGST: LANG.CGST }
type TaxKey = keyof typeof TAX_LABELS

const SERVICE_TAXES: TaxKey[] = ['service_tax', 'SBC', 'KKC']
const GST_TAXES: TaxKey[] = ['SGST', 'CGST']
const AMOUNT_KIND_LABELS = { cur: LANG.BILLED, rec: LANG.RECEIVED }

/** Returns `defaultTaxes` (GST or the older service taxes), and `otherTaxes` if `chargeAmounts` contains any. */
function getShownTaxes(
  chargeAmounts: (ReportChargeAmounts | undefined)[],
  defaultTaxes: TaxKey[],
  otherTaxes: TaxKey[],
): TaxKey[] {
  // Only an amount other than zero counts. If GST is the default and one row has a service tax of
  // 14, the charge gets all five tax columns; if each service tax is 0 or missing, it gets two.
  return chargeAmounts.some((one) => otherTaxes.some((tax) => parseAmount(one?.[tax])))
    ? [...defaultTaxes, ...otherTaxes]
    : defaultTaxes
}

/** Creates a column for the charge's amount and one for each tax. Rows without this charge show a dash. */
function createChargeColumns(
  key: string,
  label: string,
  taxes: TaxKey[],
  getChargeAmounts: GetChargeAmounts,
  getTotal?: (name: keyof ReportChargeAmounts) => string,
) {
  // The charge's own amount comes first, then its taxes. For the key `12.cur`, the columns are
  // `12.cur.tamt`, `12.cur.SGST` and so on.
  return (['tamt', ...taxes] as const).map((amountKey): ReportColumn => {
    // The dash depends on the whole charge, not on the single amount: a charge that merely lacks
    // one tax is still formatted as money.
    const formatChargeAmount = (row: ReportRow, grouped: boolean) =>
      getChargeAmounts(row) ? formatMoney(getChargeAmounts(row)?.[amountKey], { grouped }) : '-'
    return {
      key: `${key}.${amountKey}`,
      label: amountKey === 'tamt' ? label : TAX_LABELS[amountKey],
      numeric: true,
      text: (row) => formatChargeAmount(row, true),
      // An exported amount has no grouping, so 1450.5 is written as 1450.50 and not as 1,450.50.
      exportValue: (row) => formatChargeAmount(row, false),
      sort: (row) => parseAmount(getChargeAmounts(row)?.[amountKey]),
      total: getTotal?.(amountKey),
    }
  })
}

const createUnitColumn = (label: string): ReportColumn => ({
  key: 'unit',
  label,
  // An empty `display_unit_no` also falls back to the unit number, whereas `flat_no` is used only
  // if `unitNo` is null or undefined.
  text: (row) => String(row.display_unit_no || getDisplayUnit(row.unitNo ?? row.flat_no)),
})

/**
 * Sorting uses the date as it came in the row, not the formatted text.
 */
const createDateColumn = (getDate: (row: ReportRow) => string | undefined): ReportColumn => ({
  key: 'date',
  label: LANG.DATE,
  text: (row) => formatDate(getDate(row)),
  sort: getDate,
})

export function createSingleUnitColumns(charges: readonly Charge[], rows: readonly ReportRow[]): ReportColumn[] {
  // A record with `item_payment` is a payment and supplies received amounts; other records are
  // bills and supply billed amounts. Records without the charge give undefined, which leads to a
  // dash.
  const createAmountsGetter =
    ({ id }: Charge) =>
    (row: ReportRow) =>
      row.item_payment ? row.item_payment[id]?.rec : row.bill?.[id]?.cur
  // The taxes are chosen from all rows together, because the rows share one set of columns. Here
  // the older service taxes are the default and GST is added if it occurs, the reverse of the
  // report on many units.
  const getTaxes = (charge: Charge) =>
    isTaxable(charge) ? getShownTaxes(rows.map(createAmountsGetter(charge)), SERVICE_TAXES, GST_TAXES) : []
  return [
    createUnitColumn(LANG.UNIT),
    createDateColumn((row) => (row.item_payment ? row.transaction_date : row.bill_due_date)),
    ...charges.flatMap((charge) =>
      createChargeColumns(String(charge.id), charge.name ?? '', getTaxes(charge), createAmountsGetter(charge)),
    ),
  ]
}

/**
 * The sign is shown as a word in the cells but kept in the total. A balance of 10 reads as `10.00
 * (Debit)` and -1200.25 as `1,200.25 (Credit)`, while the total of the latter alone is -1,200.25.
 * Zero counts as credit. The total covers just the rows passed in.
 */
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
  reportedAmountKind: AmountKind,
) {
  const createAmountsGetter =
    ({ id }: Charge, kind: AmountKind) =>
    (row: ReportRow) =>
      row.currentCharges?.[id]?.[kind]
  // One charge with an amount of a kind is enough to give that kind a column for each charge, so
  // all charges are laid out alike.
  const kindsInRows = (['cur', 'rec'] as const).filter((kind) =>
    billCharges.some((charge) => rows.some(createAmountsGetter(charge, kind))),
  )
  // If no row has any amount, for example before rows are loaded, the charges still get columns of
  // the report's own kind.
  const kinds = kindsInRows.length ? kindsInRows : [reportedAmountKind]

  function createChargeColumnsOfKind(charge: Charge, kind: AmountKind): ReportColumn[] {
    // The service sends one set of totals per charge. With two kinds of columns, it may stand only
    // under the kind that the report is about; with a single kind, there is nothing to confuse it
    // with.
    const total = kinds.length === 1 || kind === reportedAmountKind ? totals?.[charge.id] : undefined
    const label = kinds.length === 1 ? (charge.name ?? '') : `${charge.name ?? ''} (${AMOUNT_KIND_LABELS[kind]})`
    // The total is examined along with the rows, so a tax that occurs only on pages not loaded yet
    // gets its column already.
    const taxes = isTaxable(charge)
      ? getShownTaxes([total, ...rows.map(createAmountsGetter(charge, kind))], GST_TAXES, SERVICE_TAXES)
      : []
    // Totals show three decimals, so 9000.1 becomes 9,000.100. Without a total from the service
    // there is a dash, not a zero.
    const formatTotal = (name: keyof ReportChargeAmounts) => (total ? formatMoney(total[name], { decimals: 3 }) : '-')
    // The kind is part of the key, because the billed and received columns of a charge would
    // otherwise share one.
    return createChargeColumns(`${charge.id}.${kind}`, label, taxes, createAmountsGetter(charge, kind), formatTotal)
  }
  return [
    createUnitColumn(LANG.UNIT),
    ...billCharges.flatMap((charge) => kinds.flatMap((kind) => createChargeColumnsOfKind(charge, kind))),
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
