import { getYMD } from '@/common/format/calendarDays'
import { parseJsonObject } from '@/common/format/parseJson'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { LoadedRecord } from '@/common/screen/LoadedRecord'
import { WholeRecord } from '@/common/screen/WholeRecord'
import { validateForm } from '@/common/ui/inputs/checks'
import { LifeCycleService } from '@/vantix/api/LifeCycleService'
import type { LifeCycle } from '@/vantix/records/asset'
import { calculateDepreciation, type Depreciation, type DepreciationParameters } from './depreciation'
import { createParameterChecks } from './parameterForm'

export class PPMLifeCycleCtrl extends Controller {
  readonly storedRecord = this.addController(
    new WholeRecord(
      () => LifeCycleService.get({ asset_uuid: this.assetUuid }),
      ({ data }): Partial<LifeCycle> => data?.[0] ?? {},
    ),
  )
  readonly workAnalysis = this.addController(
    new LoadedRecord(
      () => LifeCycleService.assetWoSummary({ asset_uuid: this.assetUuid }),
      ({ data }) => data?.[0] ?? {},
    ),
  )
  depreciation?: Depreciation
  private storedDepreciation?: Depreciation
  /** The parameters while the person edits them, otherwise undefined. */
  form?: DepreciationParameters
  isUnsaved = false

  constructor(
    private readonly assetUuid: string,
    private readonly canUpdate: boolean,
  ) {
    super()
  }

  override start(): void {
    void this.load()
    void this.workAnalysis.load()
  }

  /**
   * Loads the depreciation, and calculates its amounts again, because the stored amounts are those of the day on which
   * somebody last viewed them. The new amounts are saved if the person can edit the asset.
   */
  async load(): Promise<void> {
    const depreciation = parseJsonObject<Depreciation>((await this.storedRecord.load())?.depreciation)
    if (!depreciation) return
    this.storedDepreciation = { ...depreciation, 'Installation Date': getYMD(depreciation['Installation Date']) }
    this.depreciation = { ...this.storedDepreciation }
    if (createParameterChecks(depreciation).some(([failed]) => failed)) return
    Object.assign(this.depreciation, calculateDepreciation(this.depreciation))
    if (this.canUpdate) await this.sendDepreciation(LifeCycleService.refresh)
  }

  openForm(): void {
    this.form = { DepreciationMethod: 'straight', ...this.depreciation }
  }

  closeForm(): void {
    this.form = undefined
  }

  async calculateAndSave(): Promise<void> {
    const { form } = this
    if (!form || this.isPending('save') || !validateForm(createParameterChecks(form))) return
    this.depreciation = { ...form, ...calculateDepreciation(form) }
    this.closeForm()
    await this.save()
  }

  save(): Promise<void> {
    return this.sendDepreciation(LifeCycleService.update, this.mergeLatestAndRecalculate)
  }

  /** Merges the person's changes into the latest record, because a colleague may have changed the record. */
  private async mergeLatestAndRecalculate(): Promise<void> {
    this.storedRecord.value = await this.storedRecord.loadLatest()
    const currentDepreciation = parseJsonObject<Depreciation>(this.storedRecord.value.depreciation)
    const parameters = mergeChanges<Depreciation>(
      currentDepreciation ?? {},
      this.storedDepreciation ?? {},
      this.depreciation!,
    )
    this.depreciation = { ...parameters, ...calculateDepreciation(parameters) }
  }

  private async sendDepreciation(
    update: typeof LifeCycleService.update,
    beforeRequest?: () => Promise<void>,
  ): Promise<void> {
    let sentRecord: Partial<LifeCycle> = {}
    const createOrUpdateRecord = () => {
      const depreciation = JSON.stringify(this.depreciation)
      const { uuid, ...record } = (sentRecord = {
        asset_uuid: this.assetUuid,
        ...this.storedRecord.value,
        depreciation,
      })
      return uuid ? update({ ...record, uuid }) : LifeCycleService.create(record)
    }
    const isStored = Boolean(await this.sendWrite('save', createOrUpdateRecord, { beforeRequest }))
    this.isUnsaved = !isStored
    if (!isStored) return
    this.storedDepreciation = this.depreciation
    this.storedRecord.value = sentRecord
  }
}
