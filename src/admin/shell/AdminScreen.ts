import { getReplyMessage, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import type { RightLetter } from '@/common/rights/hasRight'
import { Controller } from '@/common/screen/Controller'
import type { SessionRecord } from '@/common/session/sessionRecord'
import { popupMsg, type Display } from '@/common/ui/messages'
import type { LoginController } from './LoginController'

/**
 * The base class of the administration app's screens. The frame loads the rights and the look-up lists (`globalCons`)
 * before it starts a screen, and shows the screen's heading. To pass data to another screen, use `valuesForNextScreen`.
 */
export class AdminScreen extends Controller {
  display: Display = {}

  constructor(readonly shell: LoginController) {
    super()
  }

  get loggedinUser(): SessionRecord {
    return this.shell.session.loggedinUser
  }

  sessionValue<Key extends keyof SessionRecord>(key: Key): NonNullable<SessionRecord[Key]> | null {
    return this.loggedinUser[key] || null
  }

  hasPermission(module: string, letter: RightLetter): boolean {
    return this.shell.rights.hasPermission(module, letter)
  }

  clearMsg(): void {
    this.display = {}
  }

  errorMsg(reply: ApiReply): void {
    if (Array.isArray(reply.data) && reply.data.length) this.display.multiError = reply.data
    else this.display.error = getReplyMessage(reply)
  }

  noAuth(): void {
    popupMsg({ warning: LANG.NOT_AUTHORISED_FOR_SERVICE })
  }
}
