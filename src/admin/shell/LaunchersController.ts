import { absolute, withQuery } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { quietly } from '@/common/http/quietly'
import { sessionQuery } from '@/common/http/sessionQuery'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { settings } from '@/common/settings'
import { globalCons } from '@/common/society/globalCons'
import type { SocietyController } from '@/common/society/SocietyController'
import { ask } from '@/common/ui/dialogs/ask'
import { popupMsg } from '@/common/ui/messages'
import type { SessionController } from './SessionController'

/** What opens in a window of its own, and whether there is anything to open: built here, or set by the deployment. */
const APPS = {
  ppm: () => true,
  ageing: () => true,
  drs: () => Boolean(settings.DRS_URL),
  vms: () => Boolean(settings.VMS_UI_URL),
  stock: () => false,
  inventory: () => false,
  survey: () => false,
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
    if (new URL(absolute(url)).origin !== location.origin) return void open(url, target, 'noreferrer')
    const { id, api_token, societyId, society_name } = this.session.loggedinUser
    const opened = open(url, target)
    if (opened) Object.assign(opened, { loggedinUserId: id, api_token, societyId, societyName: society_name })
  }

  /** With `auth` the session goes into the address. */
  openNewURL(url: string | undefined, auth = false): void {
    if (!url) return
    const user = this.session.loggedinUser
    const society_logo = this.society.societyLogo ?? absolute('../icon.svg')
    const query = auth ? { ...sessionQuery(user), society_id: user.societyId, society_logo } : {}
    open(withQuery(url, query), '_blank', 'noreferrer')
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
    const billTypes = globalCons.billTypeById
    const choices = Object.entries(billTypes ?? {}).map(([value, label]) => ({ value, label }))
    await ask({
      heading: LANG.SELECT_INPUT_FOR_AGEING_REPORT,
      fields: {
        bill_type: { type: 'choice', label: LANG.BILL_TYPE, choices, disabled: !billTypes },
        to: { type: 'date', label: LANG.TO_DATE, disabled: !billTypes },
        version: {
          type: 'choice',
          label: LANG.REPORT_VERSION,
          value: 1,
          choices: [1, 2].map((value) => ({ value, label: `${value}` })),
        },
        days: { type: 'number', label: LANG.DAYS, value: 90 },
        interval: { type: 'number', label: LANG.INTERVAL, value: 30 },
        amount: { type: 'number', label: LANG.AMOUNT, value: 0.01 },
      },
      save: ({ bill_type, to, version, days, interval, amount }) => {
        if (billTypes && !bill_type) return popupMsg({ warning: LANG.BILL_TYPE_NEEDED })
        const report = `${settings.SERVER_URL}${version === 2 ? 'v2/' : ''}getAging`
        const scope = billTypes && { bill_type, to: to || undefined }
        const limits = { days: days || 90, interval: interval || 30, amount: amount || 0.01 }
        this.openNewURL(withQuery(report, { ...sessionQuery(this.session.loggedinUser), ...scope, ...limits }))
        return true
      },
    })
  }

  async checkAppUpdate(): Promise<void> {
    const build = { code: settings.APP_CODE, version_code: settings.APP_VERSION_CODE }
    const reply = await this.newest('version', quietly(DataService.getRequest('appversion', build)))
    if (reply?.status !== 'error') return
    const update = await ask({
      heading: LANG.UPDATE_YOUR_APP,
      lines: [LANG.NEW_APP_VERSION_AVAILABLE],
      ok: LANG.UPDATE_NOW,
    })
    if (update) this.openNewURL(settings.APP_UPDATE_URL)
  }
}
