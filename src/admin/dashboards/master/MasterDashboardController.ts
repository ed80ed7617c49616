import { toAbsoluteUrl, isUrlWithin } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { containsList, isSuccess, parseListReply, meansNoData, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { LoadedRecord } from '@/common/screen/LoadedRecord'
import { askBeforeDiscarding } from '@/common/ui/dialogs/backStack'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { ViewStack } from '@/admin/shell/ViewStack'
import { mapByCategory, parseVisitData, type DetailRow, type StaffCategory } from './serviceDetail'
import { isFiguresRecord, serviceGroup, type Figures, type Group, type Service, type SocietyFigure } from './services'
import { CompanyController } from './settings/CompanyController'

export type Tab = Group | 'mis' | 'settings'

const REFRESH_INTERVAL_MS = 10_000

const containsData = (reply: ApiReply) => isSuccess(reply) && reply.data instanceof Object

const createRecordLoader = (path: string) =>
  new LoadedRecord(
    () => DataService.getRequest<ApiReply<object>>(path),
    (reply) => (containsData(reply) ? reply.data : undefined),
    {},
  )

/** Compares all societies of a company. */
export class MasterDashboardController extends AdminScreen {
  tab: Tab = 'service'
  mDashboard?: Figures
  /** Why the figures could not be loaded. The previous figures stay visible. */
  errorMessage?: string
  autoRefresh = false
  currentSocietyData?: SocietyFigure
  currentType: Service = 'open-complaint'
  /** Only the staff of this category are listed. If it is undefined, all are listed. */
  categoryName?: string

  readonly page = this.addController(new ViewStack(this.shell, { read: LANG.MASTER_DASHBOARD, detail: LANG.DETAILS }))
  readonly mDashboardConf = this.addController(createRecordLoader('md/configuration'))
  readonly mis = this.addController(createRecordLoader('md/misdata'))
  readonly activityLog = this.addController(createRecordLoader('md/getcompanyuseractivity'))
  readonly settings = this.addController(new CompanyController())
  readonly data: LoadedList<DetailRow> = this.addController(
    new LoadedList<DetailRow>(this.requestServiceRecords, (row) =>
      [undefined, row.category ?? ''].includes(this.categoryName),
    ),
  )

  get activeServices(): Service[] {
    return this.tab === 'mis' || this.tab === 'settings' ? [] : serviceGroup[this.tab]
  }

  get categoryMap(): StaffCategory[] {
    return this.currentType === 'staff-attendence' ? mapByCategory(this.data.rows) : []
  }

  override start(): void {
    const hasChanges = () => this.settings.hasUnsavedChanges
    this.onEnd(askBeforeDiscarding(hasChanges, this.settings.discardChanges, () => this.tab !== 'settings'))
    void this.getMasterDashboard()
    void this.mDashboardConf.load()
    this.runRepeatedly('refresh', REFRESH_INTERVAL_MS, async () => {
      if (this.autoRefresh && !this.loading) await this.getMasterDashboard()
    })
  }

  async getMasterDashboard(): Promise<void> {
    const request = DataService.getRequest<ApiReply<Figures>>('md/servicewisegroup')
    const containsFigures = (reply: ApiReply<Figures>) => containsData(reply) && isFiguresRecord(reply.data!)
    const outcome = await this.getReplyOrFailureReason(
      'figures',
      request,
      (reply) => containsFigures(reply) || meansNoData(reply),
    )
    if (outcome) this.errorMessage = outcome.reason
    if (outcome?.reply) this.mDashboard = outcome.reply.data ?? {}
  }

  async showServiceDsbd(tab: Tab): Promise<void> {
    const previousTab = this.tab
    this.tab = tab
    if (tab === 'mis') await this.mis.load()
    else if (tab === 'settings') await Promise.all([this.settings.initConf(), this.activityLog.load()])
    // The limits of the coloured bands may have changed in the settings, so a figure may now belong to another band.
    if (previousTab === 'settings' && tab !== previousTab) await this.getMasterDashboard()
  }

  async getServiceData(figure: SocietyFigure, service: Service): Promise<void> {
    this.currentSocietyData = figure
    this.currentType = service
    this.categoryName = undefined
    this.data.table.setFilter('')
    this.page.show('detail')
    await this.data.load()
  }

  /** Returns the address of an asset's page. Returns undefined if the name leads out of the folder for these pages. */
  getAssetPageUrl(fileName?: string): string | undefined {
    const folder = '../static/admin/view/asset-ppm/'
    return fileName && isUrlWithin(folder + fileName, folder) ? toAbsoluteUrl(folder + fileName) : undefined
  }

  private async requestServiceRecords(): Promise<unknown> {
    const type = this.currentType
    const reply = await DataService.getRequest('md/servicedata', {
      type,
      society_id: this.currentSocietyData!.society_id,
    })
    return type === 'visitor' && containsList(reply) ? parseVisitData(parseListReply<DetailRow>(reply).rows) : reply
  }
}
