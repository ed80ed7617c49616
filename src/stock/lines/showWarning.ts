import { LANG } from '@/common/language/texts'
import { openPrompt } from '@/common/ui/dialogs/ask'
// Loads the dialog in advance. Otherwise, the person could still type into the form while the dialog is being loaded.
import '@/common/ui/dialogs/AskDialog.vue'

export const showWarning = (text: string) => openPrompt({ heading: LANG.WARNING, lines: [text], cancelLabel: false })
