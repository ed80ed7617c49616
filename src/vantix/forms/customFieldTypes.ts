import { LANG } from '@/common/language/texts'
import type { FieldType } from '../records/form'

export const CUSTOM_FIELD_TYPES: { type: FieldType; label: string; example: string }[] = [
  { type: 'text', label: LANG.TEXT, example: LANG.EXAMPLE_TEXT_FIELD },
  { type: 'number', label: LANG.NUMBER, example: LANG.EXAMPLE_NUMBER_FIELD },
  { type: 'currency', label: LANG.CURRENCY, example: LANG.EXAMPLE_CURRENCY_FIELD },
  { type: 'picture', label: LANG.PICTURE, example: LANG.EXAMPLE_PICTURE_FIELD },
  { type: 'file', label: LANG.DOCUMENTS, example: LANG.EXAMPLE_FILE_FIELD },
  { type: 'date', label: LANG.DATE, example: LANG.EXAMPLE_DATE_FIELD },
  { type: 'dropdown', label: LANG.DROPDOWN, example: LANG.EXAMPLE_DROPDOWN_FIELD },
]

/** Types that a new field can't have, but an existing field may have. */
const UNSELECTABLE_TYPE_LABELS: Partial<Record<FieldType, string>> = {
  datetime: LANG.DATE_TIME,
  email: LANG.EMAIL,
  toggle: LANG.SWITCH,
}

export const getTypeLabel = (type: FieldType) =>
  CUSTOM_FIELD_TYPES.find((kind) => kind.type === type)?.label ?? UNSELECTABLE_TYPE_LABELS[type] ?? type
