import { LANG } from '@/common/language/texts'
import { ask } from '@/common/ui/dialogs/ask'
// Were it loaded when it is needed, what is typed meanwhile would land in the line behind it.
import '@/common/ui/dialogs/AskDialog.vue'

/** A refusal that has to be acknowledged. */
export const alertBox = (text: string) => ask({ heading: LANG.WARNING, lines: [text], cancel: false })
