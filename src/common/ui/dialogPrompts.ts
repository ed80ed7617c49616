import { nextTick } from 'vue'
import type { Prompts } from '../screen/prompts'
import { ask } from './dialogs/ask'
import { beginWrite } from './dialogs/backStack'
import { popupMsg } from './messages'

export const dialogPrompts: Prompts = {
  panel: popupMsg,
  confirm: ask,
  beginWrite() {
    const write = beginWrite()
    const pressed = document.activeElement as HTMLElement | null
    return {
      ...write,
      async end(accepted) {
        write.end(accepted)
        // A button that is disabled while it saves drops the keyboard's focus.
        await nextTick()
        if (document.activeElement === document.body) pressed?.focus({ preventScroll: true })
      },
    }
  },
}
