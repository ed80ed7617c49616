import { isSameId } from '@/common/format/lookupMaps'
import { Login } from '@/common/http/Login'
import { waitBriefly } from '@/common/http/ignoreFailure'
import { hasNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { replacePage } from '@/common/session/replacePage'
import { beginSession, endSession, isSessionReplaced, readSession, updateSession } from '@/common/session/session'
import type { Role, SessionRecord } from '@/common/session/sessionRecord'
import { confirmLeaving } from '@/common/ui/dialogs/backStack'
import { reloadOnSessionChange } from '@/common/ui/frame/reloadOnSessionChange'
import { leaveAfterSignOut } from './leaveAfterSignOut'

export interface SessionHooks {
  /** The session has ended. Everything that uses it must stop. */
  onClose(): void
  onSignIn(user: SessionRecord): Promise<unknown> | undefined
  onSignOut(user: SessionRecord): Promise<unknown> | undefined
}

/**
 * The signed-in user's session. When it ends, the browser opens another page or reloads this one, so that no data stays
 * in memory.
 */
export class SessionController extends Controller {
  /** The user's role. When `changeModWithView` opens a screen, it changes the role "member" to "resident". */
  role: Role
  endReason?: 'logout' | 'switch'
  /** A message about the sign-out. The page stays open until the person has read it. */
  signOutMessage?: string

  constructor(
    public loggedinUser: SessionRecord,
    private readonly hooks: SessionHooks,
  ) {
    super()
    this.role = loggedinUser.role
  }

  override start(): void {
    // If the same person has signed in again in another window, this window uses the newer token.
    this.onEnd(reloadOnSessionChange(() => (this.loggedinUser = readSession() ?? this.loggedinUser)))
  }

  isAuthorize(roles: readonly Role[]): boolean {
    return roles.includes(this.loggedinUser.role)
  }

  update(changes: Partial<SessionRecord>): void {
    this.loggedinUser = { ...this.loggedinUser, ...changes }
    if (!isSessionReplaced()) updateSession(this.loggedinUser)
  }

  async signOut(): Promise<void> {
    if (await confirmLeaving()) await this.logout()
  }

  /** If `all` is 1, the person is signed out on every device. */
  async logout(all?: number, message?: string): Promise<void> {
    if (!this.closeSessionOnce('logout')) return
    // If another window has started a new session, this page must not end that one.
    if (!isSessionReplaced()) endSession()
    // Stops push messages to this phone. This must happen before the sign-out, because the request needs a valid token.
    await waitBriefly(this.hooks.onSignOut(this.loggedinUser))
    const reply = await waitBriefly(Login.logout(all, this.loggedinUser))
    this.signOutMessage = all === 1 && !(reply && hasNoError(reply)) ? LANG.SIGNED_OUT_ONLY_HERE : message
    if (!this.signOutMessage) leaveAfterSignOut()
  }

  /** Ends this session, begins one for `user`, and opens `address`, which begins with "#/" for a screen of this app. */
  async switchSession(user: SessionRecord, address: string): Promise<void> {
    if (!this.closeSessionOnce('switch')) return
    beginSession(user)
    const previousUser = this.loggedinUser
    await Promise.all([
      !isSameId(previousUser.id, user.id) && waitBriefly(Login.logout(0, previousUser)),
      waitBriefly(this.hooks.onSignIn(user)),
    ])
    replacePage(address)
    if (address.startsWith('#')) location.reload()
  }

  private closeSessionOnce(reason: 'logout' | 'switch'): boolean {
    if (this.endReason) return false
    this.endReason = reason
    this.hooks.onClose()
    return true
  }
}
