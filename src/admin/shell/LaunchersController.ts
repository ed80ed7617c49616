import { toAbsoluteUrl } from '@/common/http/address'
import { openWithSession } from '@/common/http/openWithSession'
import { Controller } from '@/common/screen/Controller'
import { settings } from '@/common/settings'
import type { SocietyController } from '@/common/society/SocietyController'
import type { SessionController } from './SessionController'

/** What opens in a window of its own, and whether there is anything to open: an app of this package, or one set by the deployment. */
const APPS = {
  ppm: () => true,
  ageing: () => true,
  drs: () => Boolean(settings.DRS_URL),
  vms: () => Boolean(settings.VMS_UI_URL),
  stock: () => true,
  inventory: () => true,
  survey: () => true,
}

export type App = keyof typeof APPS

export const isApp = (name: string): name is App => Object.hasOwn(APPS, name)

export const isAvailable = (app: App) => APPS[app]()

export class LaunchersController extends Controller {
  constructor(
    private readonly session: SessionController,
    private readonly society: SocietyController,
  ) {
    super()
  }

  async launch(app: App): Promise<void> {
    if (app === 'ppm') this.openPPMApp()
    else if (app === 'ageing') await this.openBillAgeingURL()
    else if (app === 'drs') this.openNewURL(settings.DRS_URL, true)
    else if (app === 'vms') this.openURL(settings.VMS_UI_URL)
    else if (app === 'survey') this.openURL('survey')
    else this.switchService(app)
  }

  /** An app of this origin finds the session on its window. */
  openURL(url: string | undefined, target = '_blank'): void {
    if (!url) return
    if (new URL(toAbsoluteUrl(url)).origin !== location.origin) return void open(url, target, 'noreferrer')
    const { id, api_token, societyId, society_name } = this.session.loggedinUser
    const opened = open(url, target)
    if (opened) Object.assign(opened, { loggedinUserId: id, api_token, societyId, societyName: society_name })
  }

  /** With `auth` the session goes into the address. */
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
    const { askAgeingReport } = await import('./ageingReport')
    await askAgeingReport()
  }
}
