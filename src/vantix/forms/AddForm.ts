import type { ApiReply } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { getRights, type Rights } from '@/common/rights/hasRight'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { validateForm, type Check } from '@/common/ui/inputs/checks'
import { findFormField, site } from '../frame/siteCaches'
import { checkRequiredFields } from '../frame/UtilService'
import { searchAsset } from '../pickers/pickAsset'
import type { PickedEmployee } from '../pickers/pickAssignee'
import type { AssetSummary, Vendor } from '../records/asset'
import type { PPMField } from '../records/form'
import type { Location } from '../records/location'
import type { FieldHost } from './fieldHost'
import type { Values } from './fieldValues'

export interface AddFormOptions {
  formType: string
  /** The inputs are enabled only if the user may create or update records of this module. */
  rightsModule: Parameters<typeof getRights>[1]
  /** The required fields. A field that the site's form doesn't contain is ignored. */
  required: readonly string[]
  /** System fields that are neither shown nor sent. */
  hiddenFields?: readonly string[]
}

/** Base class for adding a record with the standard fields (`is_system`) of its form. `AddFormDialog` renders it. */
export abstract class AddForm<T> extends Controller implements FieldHost {
  readonly instruction: string = LANG.FILL_OUT_AND_ADD
  readonly isDraft = true
  readonly permissions: Rights
  readonly searchAsset = searchAsset
  selectedEmployee?: PickedEmployee
  selectedAsset?: AssetSummary
  selectedVendor?: Vendor

  constructor(
    readonly options: AddFormOptions,
    protected readonly enteredValues: Values = {},
  ) {
    super()
    this.permissions = getRights(getSignedInUser().permissions, options.rightsModule)
  }

  /** Sends the validated values, and adds what the service needs besides them. */
  protected abstract create(values: Values & { Name: string }): Promise<ApiReply<T>>

  /** Further checks, in addition to the check of the required fields. */
  protected createChecks(): Check[] {
    return []
  }

  get formType(): string {
    return this.options.formType
  }

  /** Computed each time, because the form may load late, and can get new fields. Entered values are kept. */
  get values(): Values {
    const isIncluded = ({ name, is_system }: PPMField) => is_system && !this.options.hiddenFields?.includes(name)
    const includedFields = site.allForms[this.formType]?.fields.filter(isIncluded) ?? []
    return { ...Object.fromEntries(includedFields.map(({ name }) => [name, ''])), ...this.enteredValues }
  }

  get fields(): PPMField[] {
    const shownValues = Object.entries(this.values).filter(([name, value]) => name !== 'Sequence No' && value !== null)
    return shownValues.flatMap(([name]) => findFormField(name, this.formType) ?? [])
  }

  onBlur(key: string, value: unknown): void {
    this.enteredValues[key] = value ?? ''
  }

  attachField({ name }: PPMField): void {
    this.enteredValues[name] = ''
  }

  detachField({ name }: PPMField): void {
    delete this.enteredValues[name]
  }

  updateEmployee(employee: PickedEmployee): void {
    this.selectedEmployee = employee
    this.enteredValues.Assigned = [employee.user_id]
  }

  selectLocation({ uuid }: Location): void {
    this.enteredValues.location = uuid
  }

  associateAsset(asset: AssetSummary): void {
    this.selectedAsset = asset
  }

  associateVendor(vendor: Vendor): void {
    this.selectedVendor = vendor
  }

  /** Returns the new record, or undefined if a check failed or the service refused. */
  async onSubmitData(): Promise<T | undefined> {
    const values: Values & { Name: string } = { ...this.values, Name: String(this.values.Name ?? '').trim() }
    // A 0 is a valid value, for example the duration of a breakdown.
    const missing = checkRequiredFields(this.options.required, values).filter((name) => values[name] !== 0)
    const requiredCheck: Check = [
      missing.length,
      insertValues(LANG.FILL_THESE_FIELDS, { names: missing.join(', ') }),
      missing[0],
    ]
    if (!validateForm([requiredCheck, ...this.createChecks()])) return undefined
    return (await this.sendWrite('add', () => this.create(values)))?.data
  }
}
