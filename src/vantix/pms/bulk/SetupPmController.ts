import { Controller } from '@/common/screen/Controller'
import { AssetsService } from '@/vantix/api/AssetsService'
import { ChecklistService, type Checklist } from '@/vantix/api/ChecklistService'
import { PMService } from '@/vantix/api/PMService'
import { SiteService, type BulkPmSetup } from '@/vantix/api/SiteService'
import { site } from '@/vantix/frame/siteCaches'
import { pickAssignee } from '@/vantix/pickers/pickAssignee'
import type { AssetDisplay } from '@/vantix/records/asset'
import { parseStoredList, addId, removeId } from '@/vantix/records/node'
import type { PMDisplay, WorkTerms } from '@/vantix/records/pm'
import { openSchedules, type ScheduleHost } from '@/vantix/schedules/openSchedules'
import { PickList } from './PickList'

/** The phone build keeps no list of the assets. */
const getAssets = async () => site.ASSETS_DISP ?? AssetsService.getAllAssetBySiteForDisplay()

/** Makes one PM for every pair of a picked asset and a picked checklist or PM. */
export class SetupPmController extends Controller {
  step = 1
  copy_type: 'checklist' | 'pm' = 'checklist'
  readonly assets = this.addController(new PickList<AssetDisplay>(getAssets))
  readonly checklists = this.addController(new PickList<Checklist>(() => ChecklistService.getChecklists()))
  readonly pms = this.addController(new PickList<PMDisplay>(() => PMService.getAllPm()))
  /** These three go to PMs from checklists; a copied PM brings its own category and assignees. */
  schedule: ScheduleHost = {}
  category_uuid?: string
  assignees: WorkTerms = {}

  constructor(private readonly onCreated: () => unknown) {
    super()
  }

  get sources(): PickList<Checklist | PMDisplay> {
    return this.copy_type === 'pm' ? this.pms : this.checklists
  }

  get count(): number {
    return this.assets.ids.length * this.sources.ids.length
  }

  get cron(): string {
    return this.schedule.schedules?.[0]?.cron ?? ''
  }

  /** Each time the dialog opens. */
  override start(): void {
    this.assets.start()
    this.checklists.start()
  }

  chooseType(type: SetupPmController['copy_type']): void {
    this.resetCloneObj(type)
    this.step = 3
    if (type === 'pm') this.pms.start()
  }

  cancel(): void {
    this.resetCloneObj('checklist')
  }

  async showSchedule(): Promise<void> {
    await openSchedules(this.schedule, { allowMultiple: false })
  }

  async openEmpList(): Promise<void> {
    const { assignees } = this
    const pick = await pickAssignee()
    if (pick && 'user_id' in pick) assignees.Assigned = addId(assignees.Assigned, pick.user_id)
    else if (pick) assignees.AssignedTeam = addId(assignees.AssignedTeam, pick._ID)
  }

  removeEmployee(id: number): void {
    this.assignees.Assigned = removeId(this.assignees.Assigned, id)
  }

  removeTeam(id: number): void {
    this.assignees.AssignedTeam = removeId(this.assignees.AssignedTeam, id)
  }

  async onSubmit(): Promise<boolean> {
    if (!this.count || !(await this.sendWrite('setup', () => SiteService.setupPm(this.request)))) return false
    this.resetCloneObj('checklist')
    this.assets.selectAll(false)
    Object.assign(this, { step: 1, category_uuid: undefined, assignees: {} })
    this.onCreated()
    return true
  }

  private resetCloneObj(type: SetupPmController['copy_type']): void {
    this.copy_type = type
    this.pms.selectAll(false)
    this.checklists.selectAll(false)
    if (type === 'checklist') this.schedule = {}
  }

  private get request(): BulkPmSetup {
    const { copy_type, cron, assignees, sources } = this
    const asset_ids = this.assets.ids
    if (copy_type === 'pm') return { copy_type, asset_ids, map: sources.ids.map((type_id) => ({ type_id })) }
    return {
      copy_type,
      asset_ids,
      map: sources.ids.map((type_id) => ({ type_id, schedule: { cron } })),
      category_id: site.ppmCategory.find(({ uuid }) => uuid === this.category_uuid)?._ID ?? '',
      assigned: [...parseStoredList(assignees.Assigned), ...parseStoredList(assignees.AssignedTeam)],
    }
  }
}
