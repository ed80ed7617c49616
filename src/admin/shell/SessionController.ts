import { isSameId } from '@/common/format/lookupMaps'
import { Login } from '@/common/http/Login'
import { waitBriefly } from '@/common/http/quietly'
import { isNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { replacePage } from '@/common/session/leave'
import { beginSession, endSession, isSessionReplaced, readSession, updateSession } from '@/common/session/session'
import type { Role, SessionRecord } from '@/common/session/sessionRecord'
import { confirmLeaving } from '@/common/ui/dialogs/backStack'
import { followOtherWindows } from '@/common/ui/frame/followOtherWindows'
import { openSignInAfterSignOut } from './leaveSignedOut'

export interface SessionHooks {
  /** The session is over: whatever works for it must stop. */
  closed(): void
  login(user: SessionRecord): Promise<unknown> | undefined
  logout(user: SessionRecord): Promise<unknown> | undefined
}

/** A page serves one session. However that ends, the page is left or loaded anew, so nothing of it stays in memory. */
export class SessionController extends Controller {
  /** A member becomes a resident with the first `changeModWithView`. */
  role: Role
  leaving?: 'logout' | 'switch'
  /** Why the person was signed out. The page stays until that has been read. */
  farewell?: string

  constructor(
    public loggedinUser: SessionRecord,
    private readonly hooks: SessionHooks,
  ) {
    super()
    this.role = loggedinUser.role
  }

  override start(): void {
    // The same person may have signed in again in the other window, so its newer token is taken over.
    this.onEnd(followOtherWindows(() => (this.loggedinUser = readSession() ?? this.loggedinUser)))
  }

  isAuthorize(roles: readonly Role[]): boolean {
    return roles.includes(this.loggedinUser.role)
  }

  update(changes: Partial<SessionRecord>): void {
    this.loggedinUser = { ...this.loggedinUser, ...changes }
    if (!isSessionReplaced()) updateSession(this.loggedinUser)
  }

  /** The person's own wish, before which what is typed is asked about. */
  async signOut(): Promise<void> {
    if (await confirmLeaving()) await this.logout()
  }

  /** `all` 1 signs out on every device. */
  async logout(all?: number, farewell?: string): Promise<void> {
    if (!this.close('logout')) return
    // One that began in another window is not this page's to end.
    if (!isSessionReplaced()) endSession()
    // The phone's registration goes first, while the token is still good.
    await waitBriefly(this.hooks.logout(this.loggedinUser))
    const reply = await waitBriefly(Login.logout(all, this.loggedinUser))
    this.farewell = all === 1 && !(reply && isNoError(reply)) ? LANG.SIGNED_OUT_ONLY_HERE : farewell
    if (!this.farewell) openSignInAfterSignOut()
  }

  /** Goes on as another account, at an address of this app ("#/...") or of another. */
  async continueAs(user: SessionRecord, address: string): Promise<void> {
    if (!this.close('switch')) return
    beginSession(user)
    const old = this.loggedinUser
    await Promise.all([
      !isSameId(old.id, user.id) && waitBriefly(Login.logout(0, old)),
      waitBriefly(this.hooks.login(user)),
    ])
    replacePage(address)
    if (address.startsWith('#')) location.reload()
  }

  private close(reason: 'logout' | 'switch'): boolean {
    if (this.leaving) return false
    this.leaving = reason
    this.hooks.closed()
    return true
  }
}
