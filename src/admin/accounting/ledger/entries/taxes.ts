import { parseAmount, roundAmount, type Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import type { Check } from '@/common/ui/inputs/checks'
import type { VoucherLine } from '../vouchers/voucher'

const GST_KINDS = ['cgst', 'sgst', 'igst'] as const

export type TaxKind = (typeof GST_KINDS)[number] | 'tds'

/** For example, `cgst` is a tax amount and `cgst_acc` its account. Removing a tax in the form sets them to 0 and ''. */
export type Taxes = { is_gst?: boolean; is_tds?: boolean } & { [Kind in TaxKind]?: Amount } & {
  [Kind in TaxKind as `${Kind}_acc`]?: number | string
}

export const createTaxLine = (taxes: Taxes, kind: TaxKind): VoucherLine => ({
  id: Number(taxes[`${kind}_acc`]),
  amount: roundAmount(taxes[kind]),
})

export const hasAmountAndAccount = (taxes: Taxes, kind: TaxKind) =>
  Boolean(parseAmount(taxes[kind]) && taxes[`${kind}_acc`])

export const getCompleteGstKinds = (taxes: Taxes) =>
  taxes.is_gst ? GST_KINDS.filter((kind) => hasAmountAndAccount(taxes, kind)) : []

/** Transactions within an Indian state have two taxes, CGST and SGST. Transactions between states have only IGST. */
export function createGstCheck(taxes: Taxes): Check {
  const isComplete = ['cgst,sgst', 'igst'].includes(getCompleteGstKinds(taxes).join())
  const incompleteKind = taxes.igst || taxes.igst_acc ? 'igst' : hasAmountAndAccount(taxes, 'cgst') ? 'sgst' : 'cgst'
  return [
    taxes.is_gst && !isComplete,
    LANG.GST_DETAILS_NEEDED,
    parseAmount(taxes[incompleteKind]) ? `${incompleteKind}_acc` : incompleteKind,
  ]
}

export const createTdsCheck = (taxes: Taxes, failed: unknown): Check => [
  failed,
  LANG.TDS_DETAILS_NEEDED,
  taxes.tds_acc ? 'tds' : 'tds_acc',
]

/**
 * Entering IGST clears CGST and SGST. Entering CGST or SGST clears IGST. Unticking GST or TDS (tax deducted at source)
 * clears its taxes.
 */
export function removeExcludedTaxes(before: Taxes, after: Taxes): Taxes {
  const isNewlyEntered = (kind: TaxKind) =>
    ([kind, `${kind}_acc`] as const).some((key) => after[key] && after[key] !== before[key])
  const isUnticked = (key: 'is_gst' | 'is_tds') => before[key] && !after[key]
  const hasNewCgstOrSgst = isNewlyEntered('cgst') || isNewlyEntered('sgst')
  const isTaxExcluded = {
    cgst: isUnticked('is_gst') || isNewlyEntered('igst'),
    sgst: isUnticked('is_gst') || isNewlyEntered('igst'),
    igst: isUnticked('is_gst') || hasNewCgstOrSgst,
    tds: isUnticked('is_tds'),
  }
  const clearedFields = Object.entries(isTaxExcluded).map(
    ([kind, isExcluded]) => isExcluded && { [kind]: 0, [`${kind}_acc`]: '' },
  )
  return Object.assign({}, after, ...clearedFields)
}
