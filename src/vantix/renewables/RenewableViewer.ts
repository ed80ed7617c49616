import { currentTimestamp } from '@/common/format/dates'
import { requireUnchanged, loadOrThrow, throwRecordGone } from '@/common/http/currentVersion'
import { isSuccess, getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { reportError } from '@/common/http/reportError'
import { getRights, type Rights } from '@/common/rights/hasRight'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { AssetsService } from '../api/AssetsService'
import type { FieldHost } from '../forms/fieldHost'
import { site } from '../frame/siteCaches'
import { warningDelete } from '../frame/warningDelete'
import { searchAsset } from '../pickers/pickAsset'
import type { AssetSummary } from '../records/asset'
import { isFileField, type PPMField } from '../records/form'
import type { Category, Change } from '../records/node'
import { openAssetView } from '../viewer/openAssetView'
import { RecordEditor, type Edits } from '../viewer/RecordEditor'
import type { LinkedRecords, Renewable, RenewableConfig, RenewableProps } from './renewable'
import { copyUpdateTimeAndAuthor } from './copyUpdateTimeAndAuthor'

const FIELDS_WITH_SEPARATE_INPUT = ['Name', 'Description', 'Status']

/** The base of the viewers of a contract and of a compliance item. `RenewableView` renders it. */
export abstract class RenewableViewer<T extends Renewable, RecordWithLinks extends LinkedRecords>
  extends Controller
  implements FieldHost
{
  readonly permissions: Rights
  readonly editor: RecordEditor<T>
  readonly searchAsset = searchAsset
  readonly savesItself = true
  readonly savesAfterClosing = true
  /** Undefined until the record is loaded. */
  linkedRecords?: LinkedRecords
  /** Why the record could not be loaded. */
  reason?: string

  constructor(
    readonly config: RenewableConfig<T, RecordWithLinks>,
    protected readonly props: RenewableProps<T>,
  ) {
    super()
    this.permissions = getRights(getSignedInUser().permissions, config.rightsModule)
    this.editor = this.addController(
      new RecordEditor(props.formData, this.sendUpdate, this.onUpdated, this.loadLatestRecordIfNeeded),
    )
  }

  override start(): void {
    void this.load()
  }

  override reloadShownData(): void {
    super.reloadShownData()
    void this.load()
  }

  get values(): T {
    return this.editor.values
  }

  get formType(): string {
    return this.config.formType
  }

  get selectedAsset(): LinkedRecords['asset'] {
    return this.linkedRecords?.asset
  }

  get systemFields(): PPMField[] {
    const hiddenFields = [...FIELDS_WITH_SEPARATE_INPUT, ...(this.config.fieldsWithSeparateInput ?? [])]
    return this.fields.filter(
      ({ name, is_system, is_enable }) => is_system && is_enable !== 0 && !hiddenFields.includes(name),
    )
  }

  get customFields(): PPMField[] {
    return this.fields.filter(({ name, is_system }) => !is_system && name in this.values)
  }

  private get fields(): PPMField[] {
    return site.allForms[this.formType]?.fields ?? []
  }

  /** Files and pickers need the right to update. For other fields, the right to create is enough. */
  isLocked(field: PPMField): boolean {
    return !this.permissions.update && (isFileField(field) || field.type.startsWith('select'))
  }

  async load(): Promise<RecordWithLinks | undefined> {
    const isFound = (reply: ApiReply<RecordWithLinks[]>) => isSuccess(reply) && Boolean(reply.data?.[0])
    const request = this.editor.runAfterEarlierTasks(() => this.config.requestRecordWithLinks(this.editor.record))
    const outcome = await this.getReplyOrFailureReason('bundle', request, isFound)
    if (!outcome) return undefined
    this.reason = outcome.reason
    const bundle = outcome.reply?.data?.[0]
    if (bundle) this.setRecordAndLinks(bundle)
    return bundle
  }

  onBlur(key: string, value: unknown): Promise<boolean> {
    return this.editor.save({ [key]: value } as Edits<T>)
  }

  /**
   * Fails if a colleague has changed the status. Otherwise, an old contract could become active again after the
   * colleague has renewed it.
   */
  setStatus(Status: string): Promise<boolean> {
    return this.editor.saveThenShowEdits({ Status } as Edits<T>, async (change) => {
      // `editor.record` already contains the person's own earlier changes, so a different status comes from somebody
      // else.
      await requireUnchanged(this.editor.record, this.loadRecordWithLinks().then(this.config.getRecord), 'Status')
      return this.sendUpdate(change)
    })
  }

  /** Shows the empty field. It is saved together with its first value. */
  attachField({ name }: PPMField): void {
    this.editor.addEdits({ [name]: '' } as Edits<T>)
  }

  detachField({ name }: PPMField): Promise<boolean> {
    return this.editor.removeField(name)
  }

  async associateAsset(asset: AssetSummary): Promise<void> {
    if (await this.saveLink({ asset }, { asset_uuid: asset.uuid, Asset: asset.Name })) this.props.onUpdateStatus?.()
  }

  async associateCategory(category: Category): Promise<void> {
    await this.saveLink({ category }, { category_uuid: category.uuid, Category: category.Name })
  }

  /** Loads the whole asset first, because its viewer saves whole records. A search returns only some of the fields. */
  async openAssetView({ uuid }: AssetSummary): Promise<void> {
    const asset = (await this.getResultIfLatest('asset', AssetsService.getAssetByUuid({ asset_uuid: uuid })))?.data?.[0]
    if (asset) await openAssetView({ asset }, this.load)
  }

  async delete(): Promise<void> {
    const { record } = this.editor
    if (!(await warningDelete(record))) return
    if (await this.sendWrite('delete', () => this.config.deleteRecord(record))) this.props.onDeleted?.(record)
  }

  /** Loads the latest record and updates the list. A renewal needs this, because it copies the whole record. */
  protected async reloadRecord(): Promise<void> {
    this.setRecordAndLinks(await this.editor.runAfterEarlierTasks(this.loadRecordWithLinks))
    this.props.onSaved?.(this.editor.record, {})
  }

  protected async saveLink(linkedRecords: LinkedRecords, keys: Record<string, string>): Promise<boolean> {
    if (!(await this.editor.saveThenShowEdits(keys as Edits<T>))) return false
    this.linkedRecords &&= { ...this.linkedRecords, ...linkedRecords }
    this.props.onSaved?.(this.editor.record, linkedRecords)
    return true
  }

  /** Doesn't use `sendWrite`, which would ignore a second call while the first request is pending. */
  protected async recalculateStatus(change: Change<T>): Promise<void> {
    const reply = await this.config.recalculateStatus({ ...change, updated_at: currentTimestamp() }).catch(reportError)
    if (!isSuccess(reply)) return
    // Loads the record instead of using the status in the reply, because someone may have set another status meanwhile.
    await this.reloadRecord().catch(reportError)
    this.props.onUpdateStatus?.()
  }

  private setRecordAndLinks(bundle: RecordWithLinks): void {
    this.editor.setRecordAndKeepEdits(this.config.getRecord(bundle))
    this.linkedRecords = { asset: bundle.asset, vendor: bundle.vendor, category: bundle.category }
  }

  private async loadRecordWithLinks(): Promise<RecordWithLinks> {
    const [bundle] = getRowsOrThrow<RecordWithLinks>(
      await loadOrThrow(this.config.requestRecordWithLinks(this.editor.record)),
    )
    return bundle ?? throwRecordGone()
  }

  private loadLatestRecordIfNeeded(_: T, change?: Change<T>): Promise<T> | undefined {
    return change && this.changesDocuments(change) ? this.loadRecordWithLinks().then(this.config.getRecord) : undefined
  }

  private changesDocuments(change: Change<T>): boolean {
    return this.fields.some((field) => isFileField(field) && change[field.name] != null)
  }

  /** If documents change, the request must contain the whole record. */
  private sendUpdate(change: Change<T>): Promise<ApiReply> {
    const wholeRecord = this.changesDocuments(change) && this.editor.record
    return this.config.updateRecord({ ...wholeRecord, ...change, updated_at: currentTimestamp() })
  }

  private onUpdated(change: Change<T>, reply: ApiReply): void {
    copyUpdateTimeAndAuthor(this.editor, reply)
    this.props.onSaved?.(this.editor.record, {})
    if ('Status' in change) this.props.onUpdateStatus?.()
    if (change[this.config.dueDateKey] || change._auto_status_open) void this.recalculateStatus(change)
  }
}
