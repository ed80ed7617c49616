import { deepCopy } from '@/common/screen/deepCopy'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { WholeRecord } from '@/common/screen/WholeRecord'
import { getChangedFields, type SettingValues } from './settingsEntries'

/** Settings that are loaded and saved as one record. `value` is the stored record. `form` is what the person edits. */
export class SettingsDocument<Form extends object> extends WholeRecord<unknown, SettingValues> {
  form: Form

  constructor(
    request: () => Promise<unknown>,
    parseRecord: (reply: unknown) => SettingValues | undefined,
    private readonly toForm: (stored: SettingValues) => Form,
  ) {
    super(request, parseRecord)
    this.form = toForm({})
  }

  get edits(): Partial<Form> {
    return this.value ? getChangedFields(this.toForm(this.value), this.form) : {}
  }

  get isChanged(): boolean {
    return Object.keys(this.edits).length > 0
  }

  /** Loads only once, so that unsaved edits stay when the person opens another section and returns. */
  override start(): void {
    if (!this.value) void this.load()
  }

  override async load(): Promise<SettingValues | undefined> {
    const stored = await super.load()
    if (stored) this.setRecordAndForm(stored)
    return stored
  }

  /** Loads the stored record again, for example after a save without a response. Unsaved edits stay. */
  override async reload(): Promise<void> {
    const stored = await this.getResultIfLatest(
      'stored',
      this.loadLatest().catch(() => undefined),
    )
    if (this.value && stored) this.setRecordAndKeepEdits(stored, this.toForm(this.value))
  }

  override reloadShownData(): void {
    if (this.value) void this.reload()
  }

  discardEdits(): void {
    if (this.value) this.setRecordAndForm(this.value)
  }

  /**
   * Loads the latest record, because other people may have changed it. `createRecord` merges the edits into it, and the
   * result is sent. What the person types during the save stays an unsaved edit.
   */
  protected async saveEdits(
    createRecord: (stored: SettingValues, form: Form, edits: Partial<Form>) => SettingValues,
    sendRecord: (record: SettingValues) => Promise<unknown>,
  ): Promise<boolean> {
    const formBefore = this.toForm(this.value!)
    const sentForm = copyForm(this.form)
    let sentRecord: SettingValues = {}
    const save = async () => {
      const stored = await this.loadLatest()
      const currentForm = this.toForm(deepCopy(stored))
      const mergedForm = this.mergeFormChanges(currentForm, formBefore, sentForm)
      sentRecord = createRecord(stored, mergedForm, getChangedFields(currentForm, mergedForm))
      return sendRecord(sentRecord)
    }
    if (!(await this.sendWrite('save', save))) return false
    this.setRecordAndKeepEdits(sentRecord, sentForm)
    return true
  }

  /** Returns `current` with the changes that the person made between `before` and `after`. */
  protected mergeFormChanges(current: Form, before: Form, after: Form): Form {
    return mergeChanges(current, before, after)
  }

  /** Shows the stored record, but keeps what the person has changed since `formBefore`. */
  private setRecordAndKeepEdits(stored: SettingValues, formBefore: Form): void {
    const editedForm = this.form
    this.setRecordAndForm(stored)
    this.form = this.mergeFormChanges(this.form, formBefore, editedForm)
  }

  private setRecordAndForm(stored: SettingValues): void {
    this.value = deepCopy(stored)
    this.form = this.toForm(deepCopy(stored))
  }

  /** Shows a newer stored record. An unsaved edit stays, unless the stored value of the same entry has changed. */
  protected mergeStoredChanges(stored: SettingValues): void {
    const changed = getChangedFields(this.toForm(this.value ?? {}), this.toForm(deepCopy(stored)))
    this.value = deepCopy(stored)
    this.form = { ...this.form, ...changed }
  }
}

/** `deepCopy` of the whole form would drop the entries that the person has emptied, because they are undefined. */
const copyForm = <Form extends object>(form: Form) =>
  Object.fromEntries(Object.entries(form).map(([key, value]) => [key, deepCopy(value)])) as Form
