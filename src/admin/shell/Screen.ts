import { getReplyMessage, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import type { Letter } from '@/common/rights/hasRight'
import { Controller } from '@/common/screen/Controller'
import type { SessionRecord } from '@/common/session/sessionRecord'
import { popupMsg, type Display } from '@/common/ui/messages'
import type { LoginController } from './LoginController'

/**
 * The base of the administration app's screens. When one starts, the rights and `globalCons` are loaded, and the
 * frame has set the heading and the menu's mark from the route. Its forms, views and messages are its own: to pass
 * something on, use `handOver`.
 */
export class AdminScreen extends Controller {
  display: Display = {}

  constructor(readonly shell: LoginController) {
    super()
  }

  get loggedinUser(): SessionRecord {
    return this.shell.session.loggedinUser
  }

  /** Null for a field that is missing, empty, 0 or false. */
  sessionValue<Key extends keyof SessionRecord>(key: Key): NonNullable<SessionRecord[Key]> | null {
    return this.loggedinUser[key] || null
  }

  hasPermission(module: string, letter: Letter): boolean {
    return this.shell.rights.hasPermission(module, letter)
  }

  clearMsg(): void {
    this.display = {}
  }

  /** Puts a refusal into `display`: its list of errors, or else its message. */
  errorMsg(reply: ApiReply): void {
    if (Array.isArray(reply.data) && reply.data.length) this.display.multiError = reply.data
    else this.display.error = getReplyMessage(reply)
  }

  noAuth(): void {
    popupMsg({ warning: LANG.NOT_AUTHORISED_FOR_SERVICE })
  }
}
