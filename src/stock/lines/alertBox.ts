import { LANG } from '@/common/language/texts'
import { askQuestion } from '@/common/ui/dialogs/ask'
// Were it loaded when it is needed, what is typed meanwhile would land in the line behind it.
import '@/common/ui/dialogs/AskDialog.vue'

/** A refusal that has to be acknowledged. */
export const showWarning = (text: string) => askQuestion({ heading: LANG.WARNING, lines: [text], cancelLabel: false })
