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
import type { Asset, AssetDisplay } from '@/vantix/records/asset'
import { FORM_TYPE } from '@/vantix/records/constants'
import type { PPMField } from '@/vantix/records/form'
import { parseStoredList, addId, removeId, type Category, type Change } from '@/vantix/records/node'
import type { WorkOrder } from '@/vantix/records/workOrder'
import type { Edits } from '@/vantix/viewer/RecordEditor'
import type { WorkOrderKind } from '../rules'
import type { OpenOrder } from './OpenOrder'
import { logResultsOf } from './storedJson'

/** These have places of their own. */
const LEFT_OUT = ['Name', 'Description', 'Status', 'Sequence No', 'Assigned', 'Asset']

/** The log books of the former asset go with it, also where that is gone, and so do their outcomes. */
function withoutBooks(wo: WorkOrder, former: Asset | null | undefined, next: Asset): Edits<WorkOrder> {
  const isIn = (books: Asset['_log_forms'], id: unknown) => parseStoredList(books).some((one) => isSameId(one, id))
  const isKept = (id: unknown) => isIn(next._log_forms, id) || (former && !isIn(former._log_forms, id))
  const books = parseStoredList(wo._log_forms)
  if (books.every(isKept)) return {}
  const kept = books.filter(isKept)
  const results = Object.entries(logResultsOf(wo)).filter(([id]) => isKept(id))
  return { _log_forms: kept.length ? kept : null, _log_forms_response: Object.fromEntries(results) }
}

/** The details column of the viewer: the work order's asset, assignees, category and fields. */
export class Details extends Controller implements FieldHost {
  selectedAsset?: Asset | null
  category?: Category | null
  readonly searchAsset = searchAsset
  readonly savesItself = true
  readonly savesLate = true

  constructor(
    private readonly viewer: OpenOrder,
    readonly formType: WorkOrderKind,
    readonly permissions: FieldHost['permissions'],
  ) {
    super()
  }

  get values() {
    return this.viewer.wo
  }

  get systemFields(): PPMField[] {
    const hasType = this.formType !== FORM_TYPE.BREAKDOWN
    return this.fields.filter(
      ({ name, is_system, is_enable }) => is_system && is_enable && (hasType || name !== 'Type'),
    )
  }

  get customFields(): PPMField[] {
    return this.fields.filter(({ is_system }) => !is_system)
  }

  private get fields(): PPMField[] {
    // Without a priority, the row is there all the same, so that one can be given.
    return [...new Set([...Object.keys(this.values), 'Priority'])].flatMap((key) =>
      LEFT_OUT.includes(key) ? [] : (findFormField(key, this.formType) ?? []),
    )
  }

  onBlur(key: string, value: unknown): Promise<boolean> {
    return this.viewer.updateObject({ [key]: value })
  }

  attachField({ name }: PPMField): void {
    this.viewer.editor.edit({ [name]: '' })
  }

  detachField({ name }: PPMField): Promise<boolean> {
    return this.viewer.editor.remove(name)
  }

  /** Our search answers whole assets, so the picked one can be shown as it is. */
  async associateAsset(asset: AssetDisplay): Promise<void> {
    const { editor } = this.viewer
    const { selectedAsset: former } = this
    const isLinked = await editor.saveChange(
      (wo) => ({ asset_uuid: asset.uuid, ...withoutBooks(wo, former, asset as Asset) }),
      ({ uuid, ...change }) =>
        WorkOrderService.updateWorkOrder({
          uuid,
          ...stringifyJsonFields(change, ['_log_forms_response']),
          updated_at: editor.record.updated_at,
        }),
    )
    if (!isLinked) return
    this.selectedAsset = asset as Asset
    this.viewer.announce('moved')
  }

  async openAssetView(): Promise<void> {
    if (this.selectedAsset) await openAssetView({ asset: this.selectedAsset })
  }

  async associateCategory(category_uuid: string): Promise<void> {
    const link = { wo_uuid: this.values.uuid, category_uuid }
    const save = () =>
      this.sendWrite('category', () => CategoryService.associateCategoryToWO(link), { isRepeatable: true })
    if (!(await this.viewer.editor.runInTurn(save))) return
    this.category = site.ppmCategory.find(({ uuid }) => uuid === category_uuid)
    this.viewer.announce('moved')
  }

  async addAssignee(): Promise<void> {
    const picked = await pickAssignee()
    if (picked) await ('user_id' in picked ? this.assignEmployee(picked.user_id) : this.assignTeam(picked))
  }

  assignEmployee(user_id: number): Promise<boolean> {
    return this.viewer.editor.saveChange(
      ({ Assigned }) => ({ Assigned: addId(Assigned, user_id) }),
      ({ uuid, Assigned }) => WorkOrderService.assignWorkOrder({ user_id, uuid, Assigned: Assigned! }),
    )
  }

  removeEmployee(user_id: number): Promise<boolean> {
    return this.viewer.editor.saveChange(
      ({ Assigned }) => ({ Assigned: removeId(Assigned, user_id) }),
      ({ uuid, Assigned }) => WorkOrderService.deassignWorkOrder({ user_id, uuid, Assigned: Assigned! }),
    )
  }

  assignTeam({ _ID, uuid: team_uuid }: Pick<PickedTeam, '_ID' | 'uuid'>): Promise<boolean> {
    return this.viewer.editor.saveChange(
      ({ AssignedTeam }) => ({ AssignedTeam: addId(AssignedTeam, _ID) }),
      ({ uuid, AssignedTeam }) =>
        WorkOrderService.assignWorkOrderToTeam({ team_uuid, uuid, AssignedTeam: AssignedTeam! }),
    )
  }

  async removeTeam(_ID: number): Promise<void> {
    if (!site.loaded) return
    const team_uuid = site.teams[_ID]?.uuid
    const deassign = ({ uuid, AssignedTeam }: Change<WorkOrder>) =>
      WorkOrderService.deassignWorkOrderToTeam({ team_uuid: team_uuid!, uuid, AssignedTeam: AssignedTeam! })
    // A team that has been deleted since is only on the work order's list.
    await this.viewer.editor.saveChange(
      ({ AssignedTeam }) => ({ AssignedTeam: removeId(AssignedTeam, _ID) }),
      team_uuid ? deassign : undefined,
    )
  }
}
