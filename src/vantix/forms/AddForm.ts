import type { ApiReply } from '@/common/http/reply'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { getRights, type Rights } from '@/common/rights/hasRight'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { validateForm, type Check } from '@/common/ui/inputs/checks'
import { findFormField, site } from '../frame/siteCaches'
import { checkRequiredFields } from '../frame/UtilService'
import { searchAsset } from '../pickers/pickAsset'
import type { PickedEmployee } from '../pickers/pickAssignee'
import type { AssetDisplay, Vendor } from '../records/asset'
import type { PPMField } from '../records/form'
import type { Location } from '../records/location'
import type { FieldHost } from './fieldHost'
import type { Values } from './fieldValues'

export interface FormKind {
  formType: string
  /** The module whose create or update right enables the inputs. */
  right: Parameters<typeof getRights>[1]
  /** Required fields. One that the site's form does not hold is not asked for. */
  required: readonly string[]
  /** System fields that are neither shown nor sent. */
  leftOut?: readonly string[]
}

/** The base of a dialog that adds a record from the system fields of its form; `AddFormDialog` draws it. */
export abstract class AddForm<T> extends Controller implements FieldHost {
  readonly instruction: string = LANG.FILL_OUT_AND_ADD
  readonly isDraft = true
  readonly permissions: Rights
  readonly searchAsset = searchAsset
  selectedEmployee?: PickedEmployee
  selectedAsset?: AssetDisplay
  selectedVendor?: Vendor

  constructor(
    readonly kind: FormKind,
    protected readonly entered: Values = {},
  ) {
    super()
    this.permissions = getRights(getSignedInUser().permissions, kind.right)
  }

  /** Sends the checked values, with whatever its service wants beside them. */
  protected abstract create(values: Values & { Name: string }): Promise<ApiReply<T>>

  /** What is checked once the required fields are filled. */
  protected checks(): Check[] {
    return []
  }

  get formType(): string {
    return this.kind.formType
  }

  /** The form may arrive after the dialog has opened, and again when a field is created: what was entered stays. */
  get values(): Values {
    const isAsked = ({ name, is_system }: PPMField) => is_system && !this.kind.leftOut?.includes(name)
    const asked = site.allForms[this.formType]?.fields.filter(isAsked) ?? []
    return { ...Object.fromEntries(asked.map(({ name }) => [name, ''])), ...this.entered }
  }

  get fields(): PPMField[] {
    const shown = Object.entries(this.values).filter(([name, value]) => name !== 'Sequence No' && value !== null)
    return shown.flatMap(([name]) => findFormField(name, this.formType) ?? [])
  }

  onBlur(key: string, value: unknown): void {
    this.entered[key] = value ?? ''
  }

  attachField({ name }: PPMField): void {
    this.entered[name] = ''
  }

  detachField({ name }: PPMField): void {
    delete this.entered[name]
  }

  updateEmployee(employee: PickedEmployee): void {
    this.selectedEmployee = employee
    this.entered.Assigned = [employee.user_id]
  }

  selectLocation({ uuid }: Location): void {
    this.entered.location = uuid
  }

  associateAsset(asset: AssetDisplay): void {
    this.selectedAsset = asset
  }

  associateVendor(vendor: Vendor): void {
    this.selectedVendor = vendor
  }

  /** The new record. Undefined: a check failed or the service refused, and the form stays as it is. */
  async onSubmitData(): Promise<T | undefined> {
    const values: Values & { Name: string } = { ...this.values, Name: String(this.values.Name ?? '').trim() }
    // A 0 was typed, as for a breakdown that took no time.
    const missing = checkRequiredFields(this.kind.required, values).filter((name) => values[name] !== 0)
    const isIncomplete: Check = [
      missing.length,
      fill(LANG.FILL_THESE_FIELDS, { names: missing.join(', ') }),
      missing[0],
    ]
    if (!validateForm([isIncomplete, ...this.checks()])) return undefined
    return (await this.sendWrite('add', () => this.create(values)))?.data
  }
}
