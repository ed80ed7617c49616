import { isSameId } from '@/common/format/lookupMaps'
import { Controller } from '@/common/screen/Controller'
import { stringifyJsonFields } from '@/common/society/jsonFields'
import { CategoryService } from '@/vantix/api/CategoryService'
import { WorkOrderService } from '@/vantix/api/WorkOrderService'
import { openAssetView } from '@/vantix/viewer/openAssetView'
import type { FieldHost } from '@/vantix/forms/fieldHost'
import { findFormField, site } from '@/vantix/frame/siteCaches'
import { searchAsset } from '@/vantix/pickers/pickAsset'
import { pickAssignee, type PickedTeam } from '@/vantix/pickers/pickAssignee'
import type { Asset, AssetSummary } from '@/vantix/records/asset'
import { FORM_TYPE } from '@/vantix/records/constants'
import type { PPMField } from '@/vantix/records/form'
import { parseStoredList, addId, removeId, type Category, type Change } from '@/vantix/records/node'
import type { WorkOrder } from '@/vantix/records/workOrder'
import type { Edits } from '@/vantix/viewer/RecordEditor'
import type { WorkOrderKind } from '../rules'
import type { ViewerContext } from './ViewerContext'
import { parseLogResults } from './storedJson'

const FIELDS_SHOWN_ELSEWHERE = ['Name', 'Description', 'Status', 'Sequence No', 'Assigned', 'Asset']

/**
 * When a work order gets another asset, its log books must match this asset. These edits remove the log books of the
 * previous asset and their results, except for log books that the new asset also has. If the previous asset is unknown,
 * for example because it was deleted, only log books of the new asset are kept.
 */
function createLogBookRemovalEdits(
  wo: WorkOrder,
  previousAsset: Asset | null | undefined,
  newAsset: Asset,
): Edits<WorkOrder> {
  const containsId = (books: Asset['_log_forms'], id: unknown) =>
    parseStoredList(books).some((bookId) => isSameId(bookId, id))
  const isKept = (id: unknown) =>
    containsId(newAsset._log_forms, id) || (previousAsset && !containsId(previousAsset._log_forms, id))
  const bookIds = parseStoredList(wo._log_forms)
  if (bookIds.every(isKept)) return {}
  const keptIds = bookIds.filter(isKept)
  const keptResults = Object.entries(parseLogResults(wo)).filter(([id]) => isKept(id))
  return { _log_forms: keptIds.length ? keptIds : null, _log_forms_response: Object.fromEntries(keptResults) }
}

/** The details column of the viewer: the work order's asset, assignees, category and fields. */
export class Details extends Controller implements FieldHost {
  selectedAsset?: Asset | null
  category?: Category | null
  readonly searchAsset = searchAsset
  readonly savesItself = true
  readonly savesAfterClosing = true

  constructor(
    private readonly viewer: ViewerContext,
    readonly formType: WorkOrderKind,
    readonly permissions: FieldHost['permissions'],
  ) {
    super()
  }

  get values() {
    return this.viewer.wo
  }

  get systemFields(): PPMField[] {
    const showsType = this.formType !== FORM_TYPE.BREAKDOWN
    return this.formFields.filter(
      ({ name, is_system, is_enable }) => is_system && is_enable && (showsType || name !== 'Type'),
    )
  }

  get customFields(): PPMField[] {
    return this.formFields.filter(({ is_system }) => !is_system)
  }

  private get formFields(): PPMField[] {
    // "Priority" is always included, so that the person can set it if the work order has none.
    return [...new Set([...Object.keys(this.values), 'Priority'])].flatMap((key) =>
      FIELDS_SHOWN_ELSEWHERE.includes(key) ? [] : (findFormField(key, this.formType) ?? []),
    )
  }

  onBlur(key: string, value: unknown): Promise<boolean> {
    return this.viewer.updateObject({ [key]: value })
  }

  attachField({ name }: PPMField): void {
    this.viewer.editor.addEdits({ [name]: '' })
  }

  detachField({ name }: PPMField): Promise<boolean> {
    return this.viewer.editor.removeField(name)
  }

  /** `asset` was found by `searchAsset`, so it is a complete `Asset`. */
  async associateAsset(asset: AssetSummary): Promise<void> {
    const { editor } = this.viewer
    const { selectedAsset: previousAsset } = this
    const isLinked = await editor.saveThenShowEdits(
      (wo) => ({ asset_uuid: asset.uuid, ...createLogBookRemovalEdits(wo, previousAsset, asset as Asset) }),
      ({ uuid, ...change }) =>
        WorkOrderService.updateWorkOrder({
          uuid,
          ...stringifyJsonFields(change, ['_log_forms_response']),
          updated_at: editor.record.updated_at,
        }),
    )
    if (!isLinked) return
    this.selectedAsset = asset as Asset
    this.viewer.notifyListsOfChange('moved')
  }

  async openAssetView(): Promise<void> {
    if (this.selectedAsset) await openAssetView({ asset: this.selectedAsset })
  }

  async associateCategory(category_uuid: string): Promise<void> {
    const body = { wo_uuid: this.values.uuid, category_uuid }
    const sendCategory = () =>
      this.sendWrite('category', () => CategoryService.associateCategoryToWO(body), { isRepeatable: true })
    if (!(await this.viewer.editor.runAfterEarlierTasks(sendCategory))) return
    this.category = site.ppmCategory.find(({ uuid }) => uuid === category_uuid)
    this.viewer.notifyListsOfChange('moved')
  }

  async addAssignee(): Promise<void> {
    const assignee = await pickAssignee()
    if (assignee) await ('user_id' in assignee ? this.assignEmployee(assignee.user_id) : this.assignTeam(assignee))
  }

  assignEmployee(user_id: number): Promise<boolean> {
    return this.viewer.editor.saveThenShowEdits(
      ({ Assigned }) => ({ Assigned: addId(Assigned, user_id) }),
      ({ uuid, Assigned }) => WorkOrderService.assignWorkOrder({ user_id, uuid, Assigned: Assigned! }),
    )
  }

  removeEmployee(user_id: number): Promise<boolean> {
    return this.viewer.editor.saveThenShowEdits(
      ({ Assigned }) => ({ Assigned: removeId(Assigned, user_id) }),
      ({ uuid, Assigned }) => WorkOrderService.deassignWorkOrder({ user_id, uuid, Assigned: Assigned! }),
    )
  }

  assignTeam({ _ID, uuid: team_uuid }: Pick<PickedTeam, '_ID' | 'uuid'>): Promise<boolean> {
    return this.viewer.editor.saveThenShowEdits(
      ({ AssignedTeam }) => ({ AssignedTeam: addId(AssignedTeam, _ID) }),
      ({ uuid, AssignedTeam }) =>
        WorkOrderService.assignWorkOrderToTeam({ team_uuid, uuid, AssignedTeam: AssignedTeam! }),
    )
  }

  async removeTeam(_ID: number): Promise<void> {
    if (!site.loaded) return
    const team_uuid = site.teams[_ID]?.uuid
    const sendRemoval = ({ uuid, AssignedTeam }: Change<WorkOrder>) =>
      WorkOrderService.deassignWorkOrderToTeam({ team_uuid: team_uuid!, uuid, AssignedTeam: AssignedTeam! })
    // A deleted team has no uuid for `sendRemoval`. It is removed from the work order by a normal update.
    await this.viewer.editor.saveThenShowEdits(
      ({ AssignedTeam }) => ({ AssignedTeam: removeId(AssignedTeam, _ID) }),
      team_uuid ? sendRemoval : undefined,
    )
  }
}
