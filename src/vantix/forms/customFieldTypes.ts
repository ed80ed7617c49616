import { LANG } from '@/common/language/texts'
import type { FieldType } from '../records/form'

/** The types that a site can give a field of its own. */
export const CUSTOM_FIELD_TYPES: { type: FieldType; label: string; example: string }[] = [
  { type: 'text', label: LANG.TEXT, example: LANG.EXAMPLE_TEXT_FIELD },
  { type: 'number', label: LANG.NUMBER, example: LANG.EXAMPLE_NUMBER_FIELD },
  { type: 'currency', label: LANG.CURRENCY, example: LANG.EXAMPLE_CURRENCY_FIELD },
  { type: 'picture', label: LANG.PICTURE, example: LANG.EXAMPLE_PICTURE_FIELD },
  { type: 'file', label: LANG.DOCUMENTS, example: LANG.EXAMPLE_FILE_FIELD },
  { type: 'date', label: LANG.DATE, example: LANG.EXAMPLE_DATE_FIELD },
  { type: 'dropdown', label: LANG.DROPDOWN, example: LANG.EXAMPLE_DROPDOWN_FIELD },
]

/** Those that a field may have from elsewhere. */
const FOREIGN_TYPES: Partial<Record<FieldType, string>> = {
  datetime: LANG.DATE_TIME,
  email: LANG.EMAIL,
  toggle: LANG.SWITCH,
}

export const typeLabel = (type: FieldType) =>
  CUSTOM_FIELD_TYPES.find((kind) => kind.type === type)?.label ?? FOREIGN_TYPES[type] ?? type
