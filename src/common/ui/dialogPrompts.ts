import type { Prompts } from '../screen/prompts'
import { ask } from './dialogs/ask'
import { beginWrite } from './dialogs/backStack'
import { popupMsg } from './messages'

export const dialogPrompts: Prompts = {
  panel: popupMsg,
  confirm: ask,
  beginWrite,
}
