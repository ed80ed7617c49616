import { isResidentRole } from '@/admin/menu'
import { TenantExpiry } from '@/admin/dashboards/service-dashboard/TenantExpiry'
import { valuesForNextScreen } from '@/admin/services/valuesForNextScreen'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import type { Complaint } from '@/common/complaints/complaintRecord'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { settings } from '@/common/settings'
import { popupMsg } from '@/common/ui/messages'
import { BuilderController } from './dashboards/BuilderController'
import { Catalogue } from './dashboards/Catalogue'
import { DashboardsController } from './dashboards/DashboardsController'
import { DashboardViewer } from './dashboards/DashboardViewer'
import type { HomeView } from './homeView'
import { OccupancyController } from './operations/occupancy/OccupancyController'

export class AdminDashboardController extends AdminScreen {
  /** `view` is missing until the home screen knows which view to open, or until the person chooses a view. */
  readonly page: { view?: HomeView } = {}
  readonly catalogue = this.addController(new Catalogue())
  readonly dashboardViewer = this.addController(new DashboardViewer(this.catalogue))
  readonly dashboards = this.addController(
    new DashboardsController(this.shell, this.dashboardViewer, this.page, this.changeView),
  )
  readonly builder = this.addController(
    new BuilderController(this.catalogue, this.dashboardViewer, this.dashboards, this.changeView),
  )
  readonly occupancy = this.addController(new OccupancyController())
  /** How many quick payments were made on this screen. After each payment, amounts that depend on payments reload. */
  quickPaymentCount = 0
  /** Whether a quick payment was made since the dashboard was last shown. */
  private isDashboardStale = false

  /** Owners, their family members and tenants see their own unit instead of the operations panel. */
  get isResident(): boolean {
    return isResidentRole(this.loggedinUser)
  }

  /** Dashboards show figures of the whole site, so a resident needs a right to see them. */
  get hasDashboards(): boolean {
    return this.isResident ? this.hasPermission('CUSDSB', 'R') : this.loggedinUser.role !== 'groundstaff'
  }

  get tabs(): { key: HomeView; label: string }[] {
    const tabs = [
      { key: 'my-home-page', label: LANG.MY_HOME_PAGE, isShown: this.hasDashboards },
      { key: 'read', label: LANG.OPERATIONS, isShown: true },
      { key: 'customize', label: LANG.DASHBOARDS, isShown: this.hasDashboards && this.hasPermission('CUSDSB', 'R') },
    ] as const
    return tabs.filter(({ isShown }) => isShown)
  }

  override start(): void {
    void this.shell.profile.reloadIfLoaded()
    this.shell.navigation.dashboardCall()
    if (settings.APP_TYPE === 'APP' && ['admin', 'supervisor'].includes(this.loggedinUser.role)) {
      this.changeView('list-view')
    }
    if (!this.hasDashboards) return this.changeView('read')
    void this.catalogue.getAllModuleAndComponent()
    this.addController(new TenantExpiry(this.shell)).start()
    this.dashboards.start()
    this.builder.start()
  }

  changeView(view: HomeView): void {
    this.page.view = view
    if (view !== 'my-home-page' || !this.isDashboardStale) return
    this.isDashboardStale = false
    this.dashboardViewer.setComponentsHtml(this.dashboardViewer.dashboardObj)
  }

  onQuickPayment(): void {
    this.quickPaymentCount++
    this.isDashboardStale = true
  }

  /** `route` is a screen's path without its first slash. */
  changeUrl(route: string): Promise<void> {
    return this.shell.navigation.changeMod(route)
  }

  /** Uses only the complaint's id, because the HTML of a dashboard component could pass invented data. */
  async openComplaintMod({ id }: Pick<Complaint, 'id'>): Promise<void> {
    const reply = await this.getAcceptedReply('complaint', DataService.getRequest(encodedPath`complaintById/${id}`))
    if (!reply) return
    const [complaint] = parseListReply<Complaint>(reply).rows
    if (!complaint) return popupMsg({ warning: LANG.COMPLAINT_NOT_FOUND })
    valuesForNextScreen.store('complaint', complaint)
    await this.changeUrl('complaint')
  }

  /** When the complaint console opens next, it lists only the complaints with this status. */
  setRSWithComplaintStatus(status: string): void {
    valuesForNextScreen.store('complaintStatus', status)
  }
}
