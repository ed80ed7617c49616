import { LANG } from '@/common/language/texts'
import { askQuestion } from '@/common/ui/dialogs/ask'

export const confirmUnmapping = (isDeletion = false) =>
  askQuestion({ heading: LANG.TITLE_WAR, lines: [LANG.TEMPLATE_WILL_BE_UNMAPPED], isDangerous: isDeletion })
