import { nextTick } from 'vue'
import type { Prompts } from '../screen/prompts'
import { askQuestion } from './dialogs/ask'
import { registerWrite } from './dialogs/backStack'
import { popupMsg } from './messages'

export const dialogPrompts: Prompts = {
  showMessages: popupMsg,
  confirm: askQuestion,
  registerWrite() {
    const write = registerWrite()
    const pressed = document.activeElement as HTMLElement | null
    return {
      ...write,
      async markFinished(accepted) {
        write.markFinished(accepted)
        // A button that is disabled while it saves drops the keyboard's focus.
        await nextTick()
        if (document.activeElement === document.body) pressed?.focus({ preventScroll: true })
      },
    }
  },
}
