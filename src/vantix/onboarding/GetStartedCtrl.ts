import { isSameId } from '@/common/format/lookupMaps'
import { containsList, parseListReply, type ApiReply } from '@/common/http/reply'
import { encodedPath } from '@/common/http/address'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { getActiveSite, storedOwnSocietySite, type LinkedSite, type SiteRecord } from '../api/AuthService'
import { SiteService } from '../api/SiteService'
import { StockSetUp, type AddWarehouse } from './StockSetUp'

export interface GetStartedProps {
  service: 'VANTIX' | 'STOCK' | 'PURCHASE'
  /** Creates the site's first warehouse. Required if `service` is "STOCK", otherwise not used. */
  addWarehouse?: AddWarehouse
}

const SET_UP_FLAGS = { VANTIX: 'is_setup_vantix', PURCHASE: 'is_setup_purchase' } as const

/**
 * Sets up one module for the site. Creates the site's maintenance record if needed. Can be repeated after a failure.
 */
export class GetStartedCtrl extends Controller {
  readonly site = getActiveSite()
  setupMessages: string[] = []
  loading_message?: string
  failed = false

  constructor(private readonly props: GetStartedProps) {
    super()
  }

  async onGetStarted(): Promise<void> {
    const { site } = this
    if (!site || this.loading_message) return
    this.loading_message = LANG.LOADING_DOTS
    this.setupMessages = [LANG.GETTING_STARTED]
    this.failed = false

    const reply = await this.getAcceptedReply('site', SiteService.getSiteBySiteId({ site_id: site.id }), {
      isAccepted: containsList,
    })
    const [siteRecord] = parseListReply<SiteRecord>(reply).rows
    const { service } = this.props
    if (!reply) return this.showFailure()
    if (!siteRecord) return this.addSite(site)
    if (service === 'STOCK') return this.setUpWarehouseAndCategories({ ...site, ppm_site: siteRecord })
    if (!siteRecord[SET_UP_FLAGS[service]]) return this.setupSite(site)

    this.setupMessages.push(LANG.CONFIGURED_ALREADY)
    // The stock and purchase apps read `storedOwnSocietySite`. It must never contain another site than the user's own.
    if (isSameId(site.id, getSignedInUser().societyId)) storedOwnSocietySite.set(siteRecord)
    this.openSiteAfterDelay(site)
  }

  private async addSite(site: LinkedSite): Promise<void> {
    this.loading_message = LANG.CONFIGURING_YOUR_SITE
    if (!(await this.sendOrShowFailure('add', () => SiteService.addSite({ site_id: site.id, active: true })))) return
    this.setupMessages.push(LANG.SITE_ADDED_SUCCESSFULLY)
    await this.setupSite(site)
  }

  private async setupSite(site: LinkedSite): Promise<void> {
    this.loading_message = LANG.PUSHING_DEMO_DATA
    if (!(await this.sendOrShowFailure('setup', () => SiteService.setupSite({ service: this.props.service })))) return
    this.setupMessages.push(LANG.COMPLETED_SUCCESSFULLY, LANG.READY_TO_BETTERMENT)
    this.openSiteAfterDelay(site)
  }

  private async setUpWarehouseAndCategories(site: LinkedSite): Promise<void> {
    const stockSetUp = this.addController(new StockSetUp(site, this.props.addWarehouse))
    await Promise.all([stockSetUp.openNewWarehouseDialog(), stockSetUp.createDefaultCategories()])
    this.loading_message = undefined
  }

  private async sendOrShowFailure(name: string, request: () => Promise<ApiReply>): Promise<boolean> {
    const reply = await this.sendWrite(name, request)
    if (!reply) this.showFailure()
    return Boolean(reply)
  }

  private showFailure(): void {
    this.loading_message = undefined
    this.failed = true
  }

  /**
   * Opens the site by reloading the page. Without a reload, the router would return to this screen, because the loaded
   * list of sites still says that the site isn't set up.
   */
  private openSiteAfterDelay({ id }: LinkedSite): void {
    this.loading_message = LANG.REDIRECTING
    this.runLater('reload', 2000, () => {
      history.replaceState(null, '', encodedPath`#!/site/${id}`)
      location.reload()
    })
  }
}
