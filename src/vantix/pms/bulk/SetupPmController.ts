import { Controller } from '@/common/screen/Controller'
import { AssetsService } from '@/vantix/api/AssetsService'
import { ChecklistService, type Checklist } from '@/vantix/api/ChecklistService'
import { PMService } from '@/vantix/api/PMService'
import { SiteService, type BulkPmSetup } from '@/vantix/api/SiteService'
import { site } from '@/vantix/frame/siteCaches'
import { pickAssignee } from '@/vantix/pickers/pickAssignee'
import type { AssetSummary } from '@/vantix/records/asset'
import { parseStoredList, addId, removeId } from '@/vantix/records/node'
import type { PMWithNames, WorkTerms } from '@/vantix/records/pm'
import { openSchedules, type ScheduleHost } from '@/vantix/schedules/openSchedules'
import { PickList } from './PickList'

/** The phone app keeps no list of the assets, so it must load them. */
const loadAssets = async () => site.ASSETS_DISP ?? AssetsService.getAllAssetBySiteForDisplay()

/**
 * For each picked asset, creates a maintenance plan from each picked checklist, or copies each picked maintenance plan.
 */
export class SetupPmController extends Controller {
  step = 1
  copy_type: 'checklist' | 'pm' = 'checklist'
  readonly assets = this.addController(new PickList<AssetSummary>(loadAssets))
  readonly checklists = this.addController(new PickList<Checklist>(() => ChecklistService.getChecklists()))
  readonly pms = this.addController(new PickList<PMWithNames>(() => PMService.getAllPm()))
  /**
   * The next three fields are only for maintenance plans that are created from checklists. A copied maintenance plan
   * has the category and assignees of the original.
   */
  scheduleHost: ScheduleHost = {}
  category_uuid?: string
  assignees: WorkTerms = {}

  constructor(private readonly onCreated: () => unknown) {
    super()
  }

  get sourceList(): PickList<Checklist | PMWithNames> {
    return this.copy_type === 'pm' ? this.pms : this.checklists
  }

  get newPmCount(): number {
    return this.assets.pickedIds.length * this.sourceList.pickedIds.length
  }

  get cron(): string {
    return this.scheduleHost.schedules?.[0]?.cron ?? ''
  }

  /** Called each time the dialog opens. */
  override start(): void {
    this.assets.start()
    this.checklists.start()
  }

  chooseTypeAndContinue(type: SetupPmController['copy_type']): void {
    this.resetCloneObj(type)
    this.step = 3
    if (type === 'pm') this.pms.start()
  }

  cancel(): void {
    this.resetCloneObj('checklist')
  }

  async showSchedule(): Promise<void> {
    await openSchedules(this.scheduleHost, { allowMultiple: false })
  }

  async openEmpList(): Promise<void> {
    const { assignees } = this
    const assignee = await pickAssignee()
    if (assignee && 'user_id' in assignee) assignees.Assigned = addId(assignees.Assigned, assignee.user_id)
    else if (assignee) assignees.AssignedTeam = addId(assignees.AssignedTeam, assignee._ID)
  }

  removeEmployee(id: number): void {
    this.assignees.Assigned = removeId(this.assignees.Assigned, id)
  }

  removeTeam(id: number): void {
    this.assignees.AssignedTeam = removeId(this.assignees.AssignedTeam, id)
  }

  async onSubmit(): Promise<boolean> {
    if (!this.newPmCount || !(await this.sendWrite('setup', () => SiteService.setupPm(this.requestBody)))) return false
    this.resetCloneObj('checklist')
    this.assets.setAllPicked(false)
    Object.assign(this, { step: 1, category_uuid: undefined, assignees: {} })
    this.onCreated()
    return true
  }

  /** Sets what the new maintenance plans are created from, and removes the earlier choice of sources. */
  private resetCloneObj(type: SetupPmController['copy_type']): void {
    this.copy_type = type
    this.pms.setAllPicked(false)
    this.checklists.setAllPicked(false)
    if (type === 'checklist') this.scheduleHost = {}
  }

  private get requestBody(): BulkPmSetup {
    const { copy_type, cron, assignees, sourceList } = this
    const asset_ids = this.assets.pickedIds
    if (copy_type === 'pm') return { copy_type, asset_ids, map: sourceList.pickedIds.map((type_id) => ({ type_id })) }
    return {
      copy_type,
      asset_ids,
      map: sourceList.pickedIds.map((type_id) => ({ type_id, schedule: { cron } })),
      category_id: site.ppmCategory.find(({ uuid }) => uuid === this.category_uuid)?._ID ?? '',
      assigned: [...parseStoredList(assignees.Assigned), ...parseStoredList(assignees.AssignedTeam)],
    }
  }
}
