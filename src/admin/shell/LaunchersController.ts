import { toAbsoluteUrl } from '@/common/http/address'
import { openWithSession } from '@/common/http/openWithSession'
import { Controller } from '@/common/screen/Controller'
import { settings } from '@/common/settings'
import type { SocietyController } from '@/common/society/SocietyController'
import type { SessionController } from './SessionController'

/** The apps that open in their own window. Some are available only if the deployment sets their address. */
const APP_AVAILABILITY_CHECKS = {
  ppm: () => true,
  ageing: () => true,
  drs: () => Boolean(settings.DRS_URL),
  vms: () => Boolean(settings.VMS_UI_URL),
  stock: () => true,
  inventory: () => true,
  survey: () => true,
}

export type AppName = keyof typeof APP_AVAILABILITY_CHECKS

export const isAppName = (name: string): name is AppName => Object.hasOwn(APP_AVAILABILITY_CHECKS, name)

export const isAppAvailable = (app: AppName) => APP_AVAILABILITY_CHECKS[app]()

export class LaunchersController extends Controller {
  constructor(
    private readonly session: SessionController,
    private readonly society: SocietyController,
  ) {
    super()
  }

  async launchApp(app: AppName): Promise<void> {
    if (app === 'ppm') this.openPPMApp()
    else if (app === 'ageing') await this.openBillAgeingURL()
    else if (app === 'drs') this.openNewURL(settings.DRS_URL, true)
    else if (app === 'vms') this.openURL(settings.VMS_UI_URL)
    else if (app === 'survey') this.openURL('survey')
    else this.switchService(app)
  }

  /** Opens a new window. An app of the same origin gets the session as properties of its `window` object. */
  openURL(url: string | undefined, target = '_blank'): void {
    if (!url) return
    if (new URL(toAbsoluteUrl(url)).origin !== location.origin) return void open(url, target, 'noreferrer')
    const { id, api_token, societyId, society_name } = this.session.loggedinUser
    const newWindow = open(url, target)
    if (newWindow) Object.assign(newWindow, { loggedinUserId: id, api_token, societyId, societyName: society_name })
  }

  /** With `auth`, the address contains the session. */
  openNewURL(url: string | undefined, auth = false): void {
    if (!url) return
    if (!auth) return void open(url, '_blank', 'noreferrer')
    const society_logo = this.society.societyLogo ?? toAbsoluteUrl('../icon.svg')
    openWithSession(url, { society_id: this.session.loggedinUser.societyId, society_logo })
  }

  /** `ref` is a route of the maintenance module, such as "#!/ppm-asset". */
  openPPMApp(ref = ''): void {
    this.openURL(settings.PPM_UI_URI + ref)
  }

  openPPMAppWithSamePage(): void {
    this.openPPMApp('#!/ppm-asset')
  }

  switchService(service: string, sameTab = false): void {
    if (sameTab) location.assign(`../${service}`)
    else this.openURL(`../${service}`)
  }

  async openBillAgeingURL(): Promise<void> {
    const { openAgeingReport } = await import('./ageingReport')
    await openAgeingReport()
  }
}
