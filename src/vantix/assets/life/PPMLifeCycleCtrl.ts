import { getYMD } from '@/common/format/calendarDays'
import { parseJsonObject } from '@/common/format/decoded'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/laidOver'
import { LoadedRecord } from '@/common/screen/Loaded'
import { WholeRecord } from '@/common/screen/Whole'
import { validateForm } from '@/common/ui/inputs/checks'
import { LifeCycleService } from '@/vantix/api/LifeCycleService'
import type { LifeCycle } from '@/vantix/records/asset'
import { depreciate, type Depreciation, type Parameters } from './depreciation'
import { parameterChecks } from './parameterForm'

export class PPMLifeCycleCtrl extends Controller {
  /** Empty for an asset that has none. */
  readonly stored = this.addController(
    new WholeRecord(
      () => LifeCycleService.get({ asset_uuid: this.assetUuid }),
      ({ data }): Partial<LifeCycle> => data?.[0] ?? {},
    ),
  )
  readonly work = this.addController(
    new LoadedRecord(
      () => LifeCycleService.assetWoSummary({ asset_uuid: this.assetUuid }),
      ({ data }) => data?.[0] ?? {},
    ),
  )
  depreciation?: Depreciation
  /** As it was last read or stored. */
  private before?: Depreciation
  /** Set while the parameters are being edited. */
  form?: Parameters
  isUnsaved = false

  constructor(
    private readonly assetUuid: string,
    private readonly mayUpdate: boolean,
  ) {
    super()
  }

  override start(): void {
    void this.load()
    void this.work.load()
  }

  /** Depreciation is stored as of the day on which it was last viewed, so loading brings it up to date and saves it. */
  async load(): Promise<void> {
    const found = parseJsonObject<Depreciation>((await this.stored.load())?.depreciation)
    if (!found) return
    this.before = { ...found, 'Installation Date': getYMD(found['Installation Date']) }
    this.depreciation = { ...this.before }
    if (parameterChecks(found).some(([failed]) => failed)) return
    Object.assign(this.depreciation, depreciate(this.depreciation))
    if (this.mayUpdate) await this.store(LifeCycleService.refresh)
  }

  edit(): void {
    this.form = { DepreciationMethod: 'straight', ...this.depreciation }
  }

  hide(): void {
    this.form = undefined
  }

  async calculate(): Promise<void> {
    const { form } = this
    if (!form || this.isPending('save') || !validateForm(parameterChecks(form))) return
    this.depreciation = { ...form, ...depreciate(form) }
    this.hide()
    await this.save()
  }

  save(): Promise<void> {
    return this.store(LifeCycleService.update, this.takeOver)
  }

  /** Reads the record again: somebody else may have created or changed it, and an asset has only one. */
  private async takeOver(): Promise<void> {
    this.stored.value = await this.stored.loadLatest()
    const now = parseJsonObject<Depreciation>(this.stored.value.depreciation)
    const parameters = mergeChanges<Depreciation>(now ?? {}, this.before ?? {}, this.depreciation!)
    this.depreciation = { ...parameters, ...depreciate(parameters) }
  }

  private async store(update: typeof LifeCycleService.update, first?: () => Promise<void>): Promise<void> {
    let sent: Partial<LifeCycle> = {}
    const write = () => {
      const depreciation = JSON.stringify(this.depreciation)
      const { uuid, ...record } = (sent = { asset_uuid: this.assetUuid, ...this.stored.value, depreciation })
      return uuid ? update({ ...record, uuid }) : LifeCycleService.create(record)
    }
    const isStored = Boolean(await this.sendWrite('save', write, { beforeRequest: first }))
    this.isUnsaved = !isStored
    if (!isStored) return
    this.before = this.depreciation
    this.stored.value = sent
  }
}
