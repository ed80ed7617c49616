// The shorter monthly summary that a few societies get, each with its own variation. It has no totals.
import type { Charge } from '@/admin/books/charge'
import { parseAmount, roundAmount, sumAmounts } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { getSignedInUser } from '@/common/session/session'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import {
  figure,
  GST_PARTS,
  headingOf,
  inReportOrder,
  INVOICE_COLUMN,
  isMetered,
  isReported,
  isTaxable,
  METER_COLUMNS,
  negated,
  taxColumns,
  totalCharges,
  unitColumns,
  type AmountCell,
  type Of,
  type SummaryColumn,
} from './summaryCells'

export interface SocietyLayout {
  hidesReadings?: boolean
  showsElectricityTotal?: boolean
  showsRebate?: boolean
  /** What is added to the total charge. */
  correction?: Of
  decimals?: number
}

const rebate: Of = (row) => sumAmounts([row.ot_crt_tamt, row.ot_crt_ttax])

/** By society id. */
export const SOCIETY_LAYOUTS: Record<string, SocietyLayout> = {
  18: { hidesReadings: true },
  45: { showsElectricityTotal: true, correction: (row) => -parseAmount(row.ot_dbt_total) },
  59: { decimals: 0 },
  72: { showsRebate: true, correction: rebate },
  90: {},
}

export const ownLayout = (): SocietyLayout | undefined => SOCIETY_LAYOUTS[getSignedInUser().societyId]

const READING_ENDS = [
  ['prev', LANG.OPENING_CHARGE_READING],
  ['curr', LANG.CLOSING_CHARGE_READING],
] as const

const readingColumns = (charge: Charge) =>
  READING_ENDS.map(([end, heading]): SummaryColumn => ({
    key: `${charge.id}.${end}`,
    label: headingOf(heading, charge),
    numeric: true,
    text: (row) => String(row.readings?.[charge.id]?.[end] ?? ''),
  }))

const chargeColumns = (charge: Charge, cell: AmountCell) => [
  cell(`${charge.id}.amt`, charge.name ?? '', figure(charge, 'amt')),
  ...taxColumns(charge, GST_PARTS, cell),
  ...(isTaxable(charge)
    ? [cell(`${charge.id}.total`, headingOf(LANG.CHARGE_TOTAL_CHARGE, charge), figure(charge, 'cur_total'))]
    : []),
]

export function societyColumns(billCharges: readonly Charge[], layout: SocietyLayout): SummaryColumn[] {
  const { hidesReadings, showsElectricityTotal, showsRebate, correction, decimals } = layout
  const charges = inReportOrder(billCharges)
  const cell: AmountCell = (key, label, of) => amountColumn(key, label, of, { decimals })
  const interest = charges.filter(({ unit_column }) => unit_column === 'INTEREST')
  const electricity: Of = (row) =>
    sumAmounts([row.elect_total, ...interest.map((charge) => -roundAmount(figure(charge, 'cur_total')(row), decimals))])
  return [
    ...unitColumns(LANG.UNIT_TYPES),
    ...METER_COLUMNS,
    ...(hidesReadings ? [] : charges.filter(isMetered).flatMap(readingColumns)),
    ...(showsElectricityTotal ? [cell('electricity', LANG.TOTAL_ELCTRICITY, electricity)] : []),
    ...charges.filter(isReported).flatMap((charge) => chargeColumns(charge, cell)),
    ...(showsRebate ? [cell('rebate', LANG.REBATE, rebate)] : []),
    cell('charges', LANG.TOTAL_CHARGE, (row) => sumAmounts([totalCharges(row), correction?.(row)])),
    cell('recharge', LANG.RECHARGE, negated('pmt_tamt')),
    cell('opening', LANG.OPENING_BALANCE, negated('opn_tamt')),
    cell('closing', LANG.CLOSING_BALANCE, negated('net_bal_tamt')),
    INVOICE_COLUMN,
  ]
}
