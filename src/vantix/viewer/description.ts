import { LANG } from '@/common/language/texts'

/** The `text` of `NameAndText` for most records. */
export const DESCRIPTION = { key: 'Description', label: LANG.DESCRIPTION, placeholder: LANG.ADD_A_DESCRIPTION } as const
