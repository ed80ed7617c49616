import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { isFlagSet, type Flag } from '@/common/society/records'
import { toast } from '@/common/toast'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { createForm, type Field, type Fields } from '@/common/ui/inputs/fields'
import type { Column } from '@/common/ui/lists/Column'
import type { FormType } from '@/admin/custom-forms/customForm'
import {
  getCustomFacts,
  getCustomFieldsCache,
  createCustomInputs,
  type CustomValues,
} from '@/admin/custom-forms/customInputs'

interface CustomFieldsOptions {
  flat_no: string
  /** Shown before the unit in the dialog's heading. */
  headingPrefix?: string
  values?: CustomValues | null
  /** `applyChanges` merges the entered values into the record's current values. Returning true closes the dialog. */
  save: (applyChanges: (currentValues?: CustomValues | null) => CustomValues) => Promise<boolean>
}

/** The custom fields of one form type. A list of units shows them as columns, and in a dialog for each unit. */
export class UnitCustomFields extends Controller {
  constructor(private readonly type: FormType) {
    super()
  }

  get fields() {
    return getCustomFieldsCache(this.type).value ?? []
  }

  /** Loads the fields early. A failure is ignored here, because `openCutomField` tries again and shows the reason. */
  override start(): void {
    void Promise.allSettled([getCustomFieldsCache(this.type).load()])
  }

  createColumns<Row>(getValues: (row: Row) => CustomValues | null | undefined): Column<Row>[] {
    return this.fields.map((field) => ({
      key: `custom.${field.col_name}`,
      label: field.name ?? '',
      text: (row) => getCustomFacts([field], getValues(row) ?? {})[0]![1],
    }))
  }

  /**
   * Opens the dialog for one unit. A save keeps stored values for which the dialog has no field, and values that only a
   * colleague has changed since the list was loaded.
   */
  async openCutomField({ flat_no, headingPrefix, values, save }: CustomFieldsOptions): Promise<void> {
    const fields = await this.getResultIfLatest('fields', getCustomFieldsCache(this.type).load())
    if (!fields) return
    if (!fields.length) return toast('info', LANG.NO_CUSTOM_FIELDS)

    const createFieldsWithValues = (values?: CustomValues | null): Fields =>
      Object.fromEntries(
        Object.entries(createCustomInputs(fields, values ?? {})).map(([name, field]) => [
          name,
          createFieldWithValue(field, values?.[name]),
        ]),
      )
    const createFormWithValues = (values?: CustomValues | null) => createForm(createFieldsWithValues(values))
    const unit: Field = { type: 'text', label: LANG.FLAT_NO_OF_REQUEST, initialValue: flat_no, disabled: true }
    await openPrompt({
      heading: [LANG.CUSTOM_FIELD_OF_UNIT, headingPrefix, flat_no].filter(Boolean).join(' | '),
      fields: { flat_no: unit, ...createFieldsWithValues(values) },
      okLabel: LANG.SAVE,
      onSave: ({ flat_no: _unit, ...enteredValues }) =>
        save((currentValues) => ({
          ...currentValues,
          ...mergeChanges(createFormWithValues(currentValues), createFormWithValues(values), enteredValues),
        })),
    })
  }
}

/** An optional choice with a value becomes a `search` input, because the person can't empty a `choice` input. */
const createFieldWithValue = (field: Field, value: unknown): Field => ({
  ...field,
  type: field.type === 'choice' && value && !field.required ? 'search' : field.type,
  initialValue: field.type === 'checkbox' ? isFlagSet(value as Flag) : ((value ?? undefined) as Field['initialValue']),
})
