import { findCurrentVersion } from '@/common/http/currentVersion'
import type { Rights } from '@/common/rights/hasRight'
import { Controller } from '@/common/screen/Controller'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { AssetsService } from '../api/AssetsService'
import { WorkOrderService } from '../api/WorkOrderService'
import { openAssetView } from './openAssetView'
import type { FieldHost } from '../forms/fieldHost'
import { isSameValue, type Values } from '../forms/fieldValues'
import { site } from '../frame/siteCaches'
import type { PickedEmployee } from '../pickers/pickAssignee'
import type { AssetSummary } from '../records/asset'
import { FORM_TYPE } from '../records/constants'
import type { PPMField } from '../records/form'
import type { Instruction } from '../records/instruction'
import type { Location } from '../records/location'
import { parseStoredList, type PPMNode } from '../records/node'

export interface InfoProps {
  /** The record as it is shown, including unsaved changes. */
  formData: PPMNode
  /** The form type of the record. */
  type: string
  permissions: Rights
  showSaveButton?: boolean
  /** The asset of a work order, if the parent component has already loaded it. */
  selectedAsset?: AssetSummary
}

/** By form type: the field that is shown even without a value, so that the person can enter one. */
const ALWAYS_SHOWN_KEY_BY_TYPE: Record<string, string | undefined> = {
  [FORM_TYPE.ASSET]: 'location',
  [FORM_TYPE.VENDOR]: 'Address',
}

/**
 * Passes a change to the parent component. With `fld`, the parent may save the change later. Without `fld`, the parent
 * must save this change and all earlier ones now.
 */
export type UpdateObject = (change: Values, fld?: PPMField) => void

export class InfoController extends Controller implements FieldHost {
  readonly savesItself = true
  /** The instructions of a work order. The component that lists them saves their changes itself. */
  instructions: Instruction[] = []
  private linkedAsset?: AssetSummary

  constructor(
    private readonly props: InfoProps,
    private readonly updateObject: UpdateObject,
  ) {
    super()
  }

  override start(): void {
    if (!this.isWorkOrder) return
    this.instructions = parseStoredList(this.values.instruction as Instruction[] | undefined)
    void this.getAssociatedAsset()
  }

  get values(): PPMNode {
    return this.props.formData
  }

  get formType(): string {
    return this.props.type
  }

  get permissions(): Rights {
    return this.props.permissions
  }

  get selectedAsset(): AssetSummary | undefined {
    return this.linkedAsset ?? this.props.selectedAsset
  }

  get isWorkOrder(): boolean {
    return this.formType === FORM_TYPE.WORK_ORDER || this.formType === FORM_TYPE.BREAKDOWN
  }

  /** The fields at the top. An asset has none there, because the asset viewer shows the name itself. */
  get headerKeys(): ('Name' | 'Email')[] {
    if (this.formType === FORM_TYPE.ASSET) return []
    return this.formType === FORM_TYPE.VENDOR ? ['Name', 'Email'] : ['Name']
  }

  get rowFields(): PPMField[] {
    const fields = site.allForms[this.formType]?.mf ?? {}
    const hiddenKeys = ['Name', ...this.headerKeys, ...(this.isWorkOrder ? ['Type'] : [])]
    const isShownAsRow = (key: string) => Object.hasOwn(fields, key) && !hiddenKeys.includes(key)
    const keys = new Set([...Object.keys(this.values), ALWAYS_SHOWN_KEY_BY_TYPE[this.formType] ?? ''])
    return [...keys].filter(isShownAsRow).map((key) => fields[key]!)
  }

  onBlur(key: string, value: unknown, field?: PPMField): void {
    if (!isSameValue(value, this.values[key])) this.updateObject({ [key]: value }, field)
  }

  attachField({ name }: PPMField): void {
    this.updateObject({ [name]: '' })
  }

  detachField({ name }: PPMField): void {
    this.updateObject({ [name]: null })
  }

  async showHistory(field: PPMField): Promise<void> {
    await openDialog(() => import('../readings/history/IotHistory.vue'), { device: this.values, field }, { size: 'lg' })
  }

  updateEmployee({ user_id }: PickedEmployee): void {
    this.updateObject({ Assigned: user_id })
  }

  selectLocation({ uuid }: Location): void {
    this.updateObject({ location: uuid })
  }

  async associateAsset(asset: AssetSummary): Promise<void> {
    const assetLink = { asset_uuid: asset.uuid, Asset: asset.Name }
    const sendAssetLink = async () => {
      const orderRequest = WorkOrderService.getWoByUuid({ uuid: this.values.uuid })
      const { wo } = await findCurrentVersion({ wo: this.values }, orderRequest, ({ wo }) => wo.uuid)
      return WorkOrderService.associateAssetWithWo({ ...wo, ...assetLink })
    }
    if (!(await this.sendWrite('asset', sendAssetLink, { isRepeatable: true }))) return
    this.linkedAsset = asset
    this.updateObject(assetLink)
  }

  /** Loads the whole asset first, because the picker returns only some of its fields. */
  async openAssetView({ uuid }: AssetSummary): Promise<void> {
    const asset = (await this.getResultIfLatest('view', AssetsService.getAssetByUuid({ asset_uuid: uuid })))?.data?.[0]
    if (asset) await openAssetView({ asset })
  }

  private async getAssociatedAsset(): Promise<void> {
    const reply = await this.getResultIfLatest(
      'linked',
      WorkOrderService.getAssociatedAsset({ wo_uuid: this.values.uuid }),
    )
    this.linkedAsset ??= reply?.data?.[0]
  }
}
