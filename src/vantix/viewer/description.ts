import { LANG } from '@/common/language/texts'

/** For the prop `textField` of the component `NameAndText`. */
export const DESCRIPTION_FIELD = {
  key: 'Description',
  label: LANG.DESCRIPTION,
  placeholder: LANG.ADD_A_DESCRIPTION,
} as const
