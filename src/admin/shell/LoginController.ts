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

/** Connects the parts that all screens share, such as `session` and `navigation`. Screens call it `shell`. */
export class LoginController extends Controller {
  readonly session: SessionController = this.addController(
    new SessionController(getSignedInUser(), {
      onClose: this.endAndClearData,
      onSignIn: (user) => this.phone?.registerDevice(user),
      onSignOut: (user) => this.phone?.unregisterDevice(user),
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
  /** Exists only in the phone app. */
  phone?: PhoneController
  /** A resident's records by kind. This app never loads them. A page that embeds the app may set them. */
  vesqaDB?: Record<string, unknown>

  constructor(router: Router) {
    super()
    this.navigation = this.addController(new NavigationController(router, this.session, this.launchers))
    this.rights = this.addController(new RightsController(this.session, this.navigation))
    this.badge = this.addController(new BadgeController(this.navigation, this.rights))
    this.startUp = this.addController(new StartUpController(this.society, this.rights, this.navigation))
  }

  override start(): void {
    for (const controller of [this.session, this.navigation, this.badge, this.startUp]) controller.start()
    this.startUp.runAfterFirstScreen(this.loadProfileAccountsAndNotices)
    this.onEnd(onNewDay(this.society.reloadOnNewDay))
    if (settings.APP_TYPE === 'APP') void this.startPhoneFeatures()
  }

  /** Loads the rights, and the look-up lists if they are missing. With `reloadUsers`, the users are always loaded. */
  async checkLogin(reloadUsers = false): Promise<void> {
    await Promise.all([this.society.initGlobalConstant(reloadUsers), this.rights.getAllPermisiion()])
  }

  private loadProfileAccountsAndNotices(): void {
    void this.profile.updateUserProfile()
    void this.accounts.getAssociatedAccounts()
    if (this.session.role !== 'resident') void this.notices.getHeader()
  }

  private async startPhoneFeatures(): Promise<void> {
    const PhoneControllerClass =
      settings.PHONE_SHELL === 'older'
        ? (await import('./OlderAppController')).OlderAppController
        : (await import('./AppController')).AppController
    if (this.session.endReason) return
    this.phone = this.addController(new PhoneControllerClass(this.badge, this.navigation))
    this.phone.start()
    await this.phone.registerDevice(this.session.loggedinUser)
  }

  private endAndClearData(): void {
    this.end()
    this.badge.removeStoredCount()
    closeDialogs()
    resetGlobalCons()
  }
}
