import { LANG } from '@/common/language/texts'

/** The `textField` of `NameAndText` for most records. */
export const DESCRIPTION_FIELD = {
  key: 'Description',
  label: LANG.DESCRIPTION,
  placeholder: LANG.ADD_A_DESCRIPTION,
} as const
