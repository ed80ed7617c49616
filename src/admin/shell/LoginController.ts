import type { Router } from 'vue-router'
import { Controller } from '@/common/screen/Controller'
import { onNewDay } from '@/common/screen/onNewDay'
import { getSignedInUser } from '@/common/session/session'
import { settings } from '@/common/settings'
import { resetGlobalCons } from '@/common/society/globalCons'
import { closeDialogs } from '@/common/ui/dialogs/openDialog'
import { AccountsController } from './AccountsController'
import { BadgeController } from './BadgeController'
import { LaunchersController } from './LaunchersController'
import { LookUpsController } from './LookUpsController'
import { NavigationController } from './NavigationController'
import { NoticesController } from './notices/NoticesController'
import type { PhoneController } from './PhoneController'
import { ProfileController } from './ProfileController'
import { RightsController } from './RightsController'
import { SessionController } from './SessionController'
import { StartUpController } from './StartUpController'

/** The shell: one a page, around every screen. It only joins its parts; what a screen needs is in one of them. */
export class LoginController extends Controller {
  readonly session: SessionController = this.addController(
    new SessionController(getSignedInUser(), {
      closed: this.closeDown,
      login: (user) => this.phone?.login(user),
      logout: (user) => this.phone?.logout(user),
    }),
  )
  readonly profile = this.addController(new ProfileController(this.session))
  readonly accounts = this.addController(new AccountsController(this.session))
  readonly society = this.addController(new LookUpsController(this.session.loggedinUser))
  readonly launchers = this.addController(new LaunchersController(this.session, this.society))
  readonly notices = this.addController(new NoticesController(this.session))
  readonly navigation: NavigationController
  readonly rights: RightsController
  readonly badge: BadgeController
  readonly startUp: StartUpController
  /** In the phone app only. */
  phone?: PhoneController
  /** A resident's records by kind. No request of this app fills them: screens show them only if a host page has. */
  vesqaDB?: Record<string, unknown>

  constructor(router: Router) {
    super()
    this.navigation = this.addController(new NavigationController(router, this.session, this.launchers))
    this.rights = this.addController(new RightsController(this.session, this.navigation))
    this.badge = this.addController(new BadgeController(this.navigation, this.rights))
    this.startUp = this.addController(new StartUpController(this.society, this.rights, this.navigation))
  }

  override start(): void {
    for (const part of [this.session, this.navigation, this.badge, this.startUp]) part.start()
    this.startUp.afterFirstScreen(this.loadTheRest)
    this.onEnd(onNewDay(this.society.refreshDaily))
    if (settings.APP_TYPE === 'APP') void this.startPhone()
  }

  /** Loads the rights, and the look-ups if they are missing. With `update`, the users in any case. */
  async checkLogin(update = false): Promise<void> {
    await Promise.all([this.society.initGlobalConstant(update), this.rights.getAllPermisiion()])
  }

  private loadTheRest(): void {
    void this.profile.updateUserProfile()
    void this.accounts.getAssociatedAccounts()
    if (this.session.role !== 'resident') void this.notices.getHeader()
  }

  private async startPhone(): Promise<void> {
    const Phone =
      settings.PHONE_SHELL === 'older'
        ? (await import('./OlderAppController')).OlderAppController
        : (await import('./AppController')).AppController
    if (this.session.leaving) return
    this.phone = this.addController(new Phone(this.badge, this.navigation))
    this.phone.start()
    await this.phone.login(this.session.loggedinUser)
  }

  private closeDown(): void {
    this.end()
    this.badge.clear()
    closeDialogs()
    resetGlobalCons()
  }
}
