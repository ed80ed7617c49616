import { LANG } from '@/common/language/texts'
import { ask } from '@/common/ui/dialogs/ask'

export const confirmUnmapping = (danger = false) =>
  ask({ heading: LANG.TITLE_WAR, lines: [LANG.TEMPLATE_WILL_BE_UNMAPPED], danger })
