import { parseAmount, roundAmount, type Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import type { Check } from '@/common/ui/inputs/checks'
import type { Leg } from '../vouchers/voucher'

const GST_KINDS = ['cgst', 'sgst', 'igst'] as const

export type TaxKind = (typeof GST_KINDS)[number] | 'tds'

/** Each tax has an amount and an account. One that was cleared has 0 and "". */
export type Taxes = { is_gst?: boolean; is_tds?: boolean } & { [Kind in TaxKind]?: Amount } & {
  [Kind in TaxKind as `${Kind}_acc`]?: number | string
}

export const taxLeg = (taxes: Taxes, kind: TaxKind): Leg => ({
  id: Number(taxes[`${kind}_acc`]),
  amount: roundAmount(taxes[kind]),
})

export const isFilled = (taxes: Taxes, kind: TaxKind) => Boolean(parseAmount(taxes[kind]) && taxes[`${kind}_acc`])

export const gstTaken = (taxes: Taxes) => (taxes.is_gst ? GST_KINDS.filter((kind) => isFilled(taxes, kind)) : [])

/** Within a state the centre and the state both levy it; between states there is only the integrated tax. */
export function gstCheck(taxes: Taxes): Check {
  const isWhole = ['cgst,sgst', 'igst'].includes(gstTaken(taxes).join())
  const begun = taxes.igst || taxes.igst_acc ? 'igst' : isFilled(taxes, 'cgst') ? 'sgst' : 'cgst'
  return [taxes.is_gst && !isWhole, LANG.GST_DETAILS_NEEDED, parseAmount(taxes[begun]) ? `${begun}_acc` : begun]
}

export const tdsCheck = (taxes: Taxes, failed: unknown): Check => [
  failed,
  LANG.TDS_DETAILS_NEEDED,
  taxes.tds_acc ? 'tds' : 'tds_acc',
]

/** The taxes after a change, less those that the change rules out. */
export function cleanTaxes(before: Taxes, after: Taxes): Taxes {
  const isEntered = (kind: TaxKind) =>
    ([kind, `${kind}_acc`] as const).some((key) => after[key] && after[key] !== before[key])
  const isUnticked = (key: 'is_gst' | 'is_tds') => before[key] && !after[key]
  const isWithinState = isEntered('cgst') || isEntered('sgst')
  const isRuledOut = {
    cgst: isUnticked('is_gst') || isEntered('igst'),
    sgst: isUnticked('is_gst') || isEntered('igst'),
    igst: isUnticked('is_gst') || isWithinState,
    tds: isUnticked('is_tds'),
  }
  const cleared = Object.entries(isRuledOut).map(([kind, isOut]) => isOut && { [kind]: 0, [`${kind}_acc`]: '' })
  return Object.assign({}, after, ...cleared)
}
