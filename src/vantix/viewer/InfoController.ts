import { findCurrentVersion } from '@/common/http/current'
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
import type { AssetDisplay } from '../records/asset'
import { FORM_TYPE } from '../records/constants'
import type { PPMField } from '../records/form'
import type { Instruction } from '../records/instruction'
import type { Location } from '../records/location'
import { parseStoredList, type PPMNode } from '../records/node'

export interface InfoProps {
  /** As it is to be shown, with what is not saved yet. */
  formData: PPMNode
  /** Its form type. */
  type: string
  permissions: Rights
  showSaveButton?: boolean
  /** A work order's asset, where the host knows it. */
  selectedAsset?: AssetDisplay
}

/** The key whose row is there also while the record lacks it, so that it can be given. */
const ALWAYS_SHOWN: Record<string, string | undefined> = {
  [FORM_TYPE.ASSET]: 'location',
  [FORM_TYPE.VENDOR]: 'Address',
}

/** With `fld`, one field was edited, and the host may collect it. Without, the host saves all that it has. */
export type UpdateObject = (change: Values, fld?: PPMField) => void

export class InfoController extends Controller implements FieldHost {
  readonly savesItself = true
  /** A work order's. Its instruction list saves them itself. */
  instructions: Instruction[] = []
  private linkedAsset?: AssetDisplay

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

  get selectedAsset(): AssetDisplay | undefined {
    return this.linkedAsset ?? this.props.selectedAsset
  }

  get isWorkOrder(): boolean {
    return this.formType === FORM_TYPE.WORK_ORDER || this.formType === FORM_TYPE.BREAKDOWN
  }

  /** The keys that have an input of their own above the rows. The asset viewer has its own for the name. */
  get ownKeys(): ('Name' | 'Email')[] {
    if (this.formType === FORM_TYPE.ASSET) return []
    return this.formType === FORM_TYPE.VENDOR ? ['Name', 'Email'] : ['Name']
  }

  get rows(): PPMField[] {
    const fields = site.allForms[this.formType]?.mf ?? {}
    const leftOut = ['Name', ...this.ownKeys, ...(this.isWorkOrder ? ['Type'] : [])]
    const isRow = (key: string) => Object.hasOwn(fields, key) && !leftOut.includes(key)
    const keys = new Set([...Object.keys(this.values), ALWAYS_SHOWN[this.formType] ?? ''])
    return [...keys].filter(isRow).map((key) => fields[key]!)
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

  async associateAsset(asset: AssetDisplay): Promise<void> {
    const link = { asset_uuid: asset.uuid, Asset: asset.Name }
    const write = async () => {
      const order = WorkOrderService.getWoByUuid({ uuid: this.values.uuid })
      const { wo } = await findCurrentVersion({ wo: this.values }, order, ({ wo }) => wo.uuid)
      return WorkOrderService.associateAssetWithWo({ ...wo, ...link })
    }
    if (!(await this.sendWrite('asset', write, { isRepeatable: true }))) return
    this.linkedAsset = asset
    this.updateObject(link)
  }

  /** The picker knows only an asset's short form. */
  async openAssetView({ uuid }: AssetDisplay): Promise<void> {
    const asset = (await this.latestResult('view', AssetsService.getAssetByUuid({ asset_uuid: uuid })))?.data?.[0]
    if (asset) await openAssetView({ asset })
  }

  private async getAssociatedAsset(): Promise<void> {
    const reply = await this.latestResult('linked', WorkOrderService.getAssociatedAsset({ wo_uuid: this.values.uuid }))
    this.linkedAsset ??= reply?.data?.[0]
  }
}
