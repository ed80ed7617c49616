import { nextTick } from 'vue'
import type { Prompts } from '../screen/prompts'
import { openPrompt } from './dialogs/ask'
import { registerWrite } from './dialogs/backStack'
import { popupMsg } from './messages'

export const dialogPrompts: Prompts = {
  showMessages: popupMsg,
  confirm: openPrompt,
  registerWrite() {
    const write = registerWrite()
    const focusedElement = document.activeElement as HTMLElement | null
    return {
      ...write,
      async markFinished(accepted) {
        write.markFinished(accepted)
        // A button that is disabled during the request loses the focus, so it gets the focus back here.
        await nextTick()
        if (document.activeElement === document.body) focusedElement?.focus({ preventScroll: true })
      },
    }
  },
}
