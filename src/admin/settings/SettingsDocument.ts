import { copy } from '@/common/screen/copy'
import { Loaded } from '@/common/screen/Loaded'
import { differences, type Entries } from './entries'

/** Settings that are loaded and saved whole. `value` is what the service holds, `form` what the person sees. */
export class SettingsDocument<Form extends object> extends Loaded<unknown, Entries> {
  form: Form

  constructor(
    request: () => Promise<unknown>,
    take: (reply: unknown) => Entries | undefined,
    private readonly formOf: (stored: Entries) => Form,
  ) {
    super(request, take)
    this.form = formOf({})
  }

  /** The entries of the form that differ from what is stored. */
  get edits(): Partial<Form> {
    return this.value ? differences(this.formOf(this.value), this.form) : {}
  }

  get isChanged(): boolean {
    return Object.keys(this.edits).length > 0
  }

  /** Loads only once, so that edits outlast a look at another section. */
  override start(): void {
    if (!this.value) void this.load()
  }

  override async load(): Promise<Entries | undefined> {
    const stored = await super.load()
    if (stored) this.adopt(stored)
    return stored
  }

  discard(): void {
    if (this.value) this.adopt(this.value)
  }

  protected adopt(stored: Entries): void {
    this.value = copy(stored)
    this.form = this.formOf(copy(stored))
  }

  /** For a record that was changed outside the form: unsaved edits stay, unless that change concerns them. */
  protected merge(stored: Entries): void {
    const changed = differences(this.formOf(this.value ?? {}), this.formOf(copy(stored)))
    this.value = copy(stored)
    this.form = { ...this.form, ...changed }
  }
}
