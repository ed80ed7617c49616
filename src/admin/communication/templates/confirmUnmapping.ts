import { LANG } from '@/common/language/texts'
import { openPrompt } from '@/common/ui/dialogs/ask'

export const confirmUnmapping = (isDeletion = false) =>
  openPrompt({ heading: LANG.TITLE_WAR, lines: [LANG.TEMPLATE_WILL_BE_UNMAPPED], isDangerous: isDeletion })
