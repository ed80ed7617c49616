import { toAbsoluteUrl, isUrlWithin } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { containsList, isSuccess, parseListReply, meansNoData, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { LoadedRecord } from '@/common/screen/Loaded'
import { askBeforeDiscarding } from '@/common/ui/dialogs/backStack'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { AdminScreen } from '@/admin/shell/Screen'
import { ViewStack } from '@/admin/shell/Views'
import { mapByCategory, parseVisitData, type DetailRow, type StaffCategory } from './serviceDetail'
import { areFigures, serviceGroup, type Figures, type Group, type Service, type SocietyFigure } from './services'
import { CompanyController } from './settings/CompanyController'

export type Tab = Group | 'mis' | 'settings'

const REFRESH_MS = 10_000

const holdsData = (reply: ApiReply) => isSuccess(reply) && reply.data instanceof Object

const dataOf = (path: string) =>
  new LoadedRecord(
    () => DataService.getRequest<ApiReply<object>>(path),
    (reply) => (holdsData(reply) ? reply.data : undefined),
    {},
  )

/** One view over all the societies of a company. */
export class MasterDashboardController extends AdminScreen {
  tab: Tab = 'service'
  mDashboard?: Figures
  /** Why the figures could not be loaded. Those from before stay on view. */
  errorMessage?: string
  autoRefresh = false
  currentSocietyData?: SocietyFigure
  currentType: Service = 'open-complaint'
  /** The staff category whose people are listed. */
  categoryName?: string

  readonly page = this.addController(new ViewStack(this.shell, { read: LANG.MASTER_DASHBOARD, detail: LANG.DETAILS }))
  readonly mDashboardConf = this.addController(dataOf('md/configuration'))
  readonly mis = this.addController(dataOf('md/misdata'))
  readonly activityLog = this.addController(dataOf('md/getcompanyuseractivity'))
  readonly settings = this.addController(new CompanyController())
  readonly data: LoadedList<DetailRow> = this.addController(
    new LoadedList<DetailRow>(this.requestDetail, (row) => [undefined, row.category ?? ''].includes(this.categoryName)),
  )

  get activeServices(): Service[] {
    return this.tab === 'mis' || this.tab === 'settings' ? [] : serviceGroup[this.tab]
  }

  get categoryMap(): StaffCategory[] {
    return this.currentType === 'staff-attendence' ? mapByCategory(this.data.rows) : []
  }

  override start(): void {
    const changed = () => this.settings.isChanged
    this.onEnd(askBeforeDiscarding(changed, this.settings.discard, () => this.tab !== 'settings'))
    void this.getMasterDashboard()
    void this.mDashboardConf.load()
    this.runRepeatedly('refresh', REFRESH_MS, async () => {
      if (this.autoRefresh && !this.loading) await this.getMasterDashboard()
    })
  }

  async getMasterDashboard(): Promise<void> {
    const request = DataService.getRequest<ApiReply<Figures>>('md/servicewisegroup')
    const holdsFigures = (reply: ApiReply<Figures>) => holdsData(reply) && areFigures(reply.data!)
    const outcome = await this.replyOrReason('figures', request, (reply) => holdsFigures(reply) || meansNoData(reply))
    if (outcome) this.errorMessage = outcome.reason
    if (outcome?.reply) this.mDashboard = outcome.reply.data ?? {}
  }

  async showServiceDsbd(tab: Tab): Promise<void> {
    const before = this.tab
    this.tab = tab
    if (tab === 'mis') await this.mis.load()
    else if (tab === 'settings') await Promise.all([this.settings.initConf(), this.activityLog.load()])
    // The bands may have been changed there.
    if (before === 'settings' && tab !== before) await this.getMasterDashboard()
  }

  async getServiceData(figure: SocietyFigure, service: Service): Promise<void> {
    this.currentSocietyData = figure
    this.currentType = service
    this.categoryName = undefined
    this.data.table.setFilter('')
    this.page.show('detail')
    await this.data.load()
  }

  /** The assets' pages lie beside the apps' folders. Undefined for a name that leads elsewhere. */
  assetPage(item?: string): string | undefined {
    const pages = '../static/admin/view/asset-ppm/'
    return item && isUrlWithin(pages + item, pages) ? toAbsoluteUrl(pages + item) : undefined
  }

  private async requestDetail(): Promise<unknown> {
    const type = this.currentType
    const reply = await DataService.getRequest('md/servicedata', {
      type,
      society_id: this.currentSocietyData!.society_id,
    })
    return type === 'visitor' && containsList(reply) ? parseVisitData(parseListReply<DetailRow>(reply).rows) : reply
  }
}
