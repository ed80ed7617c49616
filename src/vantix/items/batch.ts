import { LANG } from '@/common/language/texts'
import type { Check } from '@/common/ui/inputs/checks'
import type { Fields } from '@/common/ui/inputs/fields'
import type { Batch } from '../records/stock'

export const BATCH_FIELDS = {
  'Manufacturer Batch': { type: 'text', label: LANG.MANUFACTURER_BATCH },
  'Manufactured Date': { type: 'date', label: LANG.MANUFACTURED_DATE },
  'Purchase Date': { type: 'date', label: LANG.PURCHASE_DATE },
} satisfies Fields

export const hasBatchValues = (batch: Batch) => Object.values(batch).some(Boolean)

/** An empty batch is accepted. But if one of its fields is filled in, all its fields are required. */
export function createBatchCheck(batch: Batch): Check {
  const missingKey = Object.keys(BATCH_FIELDS).find((key) => !batch[key as keyof Batch])
  return [hasBatchValues(batch) && missingKey, LANG.BATCH_FIELDS_MANDATORY, missingKey]
}
