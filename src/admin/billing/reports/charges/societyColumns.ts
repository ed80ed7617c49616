// The monthly summary for a few societies that have their own, shorter layout. It has no totals.
import type { Charge } from '@/admin/books/charge'
import { parseAmount, roundAmount, sumAmounts } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { getSignedInUser } from '@/common/session/session'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import {
  createChargeAmountGetter,
  GST_HEADINGS,
  formatChargeHeading,
  sortByReportOrder,
  INVOICE_COLUMN,
  isMetered,
  isReported,
  isTaxable,
  METER_COLUMNS,
  createNegatedAmountGetter,
  createTaxColumns,
  getTotalCharges,
  createUnitColumns,
  type CreateAmountColumn,
  type GetAmount,
  type SummaryColumn,
} from './summaryColumns'

export interface SocietyReportLayout {
  hidesReadings?: boolean
  showsElectricityTotal?: boolean
  showsRebate?: boolean
  /** This amount is added to the total charge. */
  getTotalChargeCorrection?: GetAmount
  decimals?: number
}

const getRebate: GetAmount = (row) => sumAmounts([row.ot_crt_tamt, row.ot_crt_ttax])

/** By society id. */
export const REPORT_LAYOUTS_BY_SOCIETY: Record<string, SocietyReportLayout> = {
  18: { hidesReadings: true },
  45: { showsElectricityTotal: true, getTotalChargeCorrection: (row) => -parseAmount(row.ot_dbt_total) },
  59: { decimals: 0 },
  72: { showsRebate: true, getTotalChargeCorrection: getRebate },
  90: {},
}

export const getSocietyReportLayout = (): SocietyReportLayout | undefined =>
  REPORT_LAYOUTS_BY_SOCIETY[getSignedInUser().societyId]

const READING_HEADINGS = [
  ['prev', LANG.OPENING_CHARGE_READING],
  ['curr', LANG.CLOSING_CHARGE_READING],
] as const

const createReadingColumns = (charge: Charge) =>
  READING_HEADINGS.map(([readingKey, heading]): SummaryColumn => ({
    key: `${charge.id}.${readingKey}`,
    label: formatChargeHeading(heading, charge),
    numeric: true,
    text: (row) => String(row.readings?.[charge.id]?.[readingKey] ?? ''),
  }))

const createChargeColumns = (charge: Charge, createColumn: CreateAmountColumn) => [
  createColumn(`${charge.id}.amt`, charge.name ?? '', createChargeAmountGetter(charge, 'amt')),
  ...createTaxColumns(charge, GST_HEADINGS, createColumn),
  ...(isTaxable(charge)
    ? [
        createColumn(
          `${charge.id}.total`,
          formatChargeHeading(LANG.CHARGE_TOTAL_CHARGE, charge),
          createChargeAmountGetter(charge, 'cur_total'),
        ),
      ]
    : []),
]

export function createSocietyColumns(billCharges: readonly Charge[], layout: SocietyReportLayout): SummaryColumn[] {
  const { hidesReadings, showsElectricityTotal, showsRebate, getTotalChargeCorrection, decimals } = layout
  const charges = sortByReportOrder(billCharges)
  const createColumn: CreateAmountColumn = (key, label, getAmount) => amountColumn(key, label, getAmount, { decimals })
  const interestCharges = charges.filter(({ unit_column }) => unit_column === 'INTEREST')
  const getElectricityWithoutInterest: GetAmount = (row) =>
    sumAmounts([
      row.elect_total,
      ...interestCharges.map((charge) => -roundAmount(createChargeAmountGetter(charge, 'cur_total')(row), decimals)),
    ])
  return [
    ...createUnitColumns(LANG.UNIT_TYPES),
    ...METER_COLUMNS,
    ...(hidesReadings ? [] : charges.filter(isMetered).flatMap(createReadingColumns)),
    ...(showsElectricityTotal
      ? [createColumn('electricity', LANG.TOTAL_ELCTRICITY, getElectricityWithoutInterest)]
      : []),
    ...charges.filter(isReported).flatMap((charge) => createChargeColumns(charge, createColumn)),
    ...(showsRebate ? [createColumn('rebate', LANG.REBATE, getRebate)] : []),
    createColumn('charges', LANG.TOTAL_CHARGE, (row) =>
      sumAmounts([getTotalCharges(row), getTotalChargeCorrection?.(row)]),
    ),
    createColumn('recharge', LANG.RECHARGE, createNegatedAmountGetter('pmt_tamt')),
    createColumn('opening', LANG.OPENING_BALANCE, createNegatedAmountGetter('opn_tamt')),
    createColumn('closing', LANG.CLOSING_BALANCE, createNegatedAmountGetter('net_bal_tamt')),
    INVOICE_COLUMN,
  ]
}
