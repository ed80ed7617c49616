import { LANG } from '@/common/language/texts'
import { ask } from '@/common/ui/dialogs/ask'

/** A refusal that has to be acknowledged. */
export const alertBox = (text: string) => ask({ heading: LANG.WARNING, lines: [text], cancel: false })
