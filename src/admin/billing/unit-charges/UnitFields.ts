import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/laidOver'
import { isFlagSet, type Flag } from '@/common/society/records'
import { toast } from '@/common/toast'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { createForm, type Field, type Fields } from '@/common/ui/inputs/fields'
import type { Column } from '@/common/ui/lists/Column'
import type { FormType } from '@/admin/custom-forms/customForm'
import {
  getCustomFacts,
  getCustomFieldsCache,
  createCustomInputs,
  type CustomValues,
} from '@/admin/custom-forms/customInputs'

interface Filling {
  flat_no: string
  /** Stands before the unit in the heading. */
  of?: string
  values?: CustomValues | null
  /** Is given what lays the answers over the record's values as they are now. True closes the dialog. */
  save: (edited: (now?: CustomValues | null) => CustomValues) => Promise<boolean>
}

/** The society's own fields of one form, for a list that has a record for each unit. */
export class UnitFields extends Controller {
  constructor(private readonly type: FormType) {
    super()
  }

  get customFields() {
    return getCustomFieldsCache(this.type).value ?? []
  }

  /** Loads the fields ahead. The list can do without them, so a failure is only told when somebody opens the dialog. */
  override start(): void {
    void Promise.allSettled([getCustomFieldsCache(this.type).load()])
  }

  columns<Row>(valuesOf: (row: Row) => CustomValues | null | undefined): Column<Row>[] {
    return this.customFields.map((field) => ({
      key: `custom.${field.col_name}`,
      label: field.name ?? '',
      text: (row) => getCustomFacts([field], valuesOf(row) ?? {})[0]![1],
    }))
  }

  /** Values that no field shows are kept, as are those that somebody else has changed meanwhile. */
  async openCutomField({ flat_no, of, values, save }: Filling): Promise<void> {
    const own = await this.latestResult('fields', getCustomFieldsCache(this.type).load())
    if (!own) return
    if (!own.length) return toast('info', LANG.NO_CUSTOM_FIELDS)

    const filled = (values?: CustomValues | null): Fields =>
      Object.fromEntries(
        Object.entries(createCustomInputs(own, values ?? {})).map(([name, field]) => [
          name,
          holding(field, values?.[name]),
        ]),
      )
    const shown = (values?: CustomValues | null) => createForm(filled(values))
    const unit: Field = { type: 'text', label: LANG.FLAT_NO_OF_REQUEST, initialValue: flat_no, disabled: true }
    await askQuestion({
      heading: [LANG.CUSTOM_FIELD_OF_UNIT, of, flat_no].filter(Boolean).join(' | '),
      fields: { flat_no: unit, ...filled(values) },
      okLabel: LANG.SAVE,
      onSave: ({ flat_no: _unit, ...typed }) =>
        save((now) => ({ ...now, ...mergeChanges(shown(now), shown(values), typed) })),
    })
  }
}

/** A choice that was stored can be taken back, unless it is needed. */
const holding = (field: Field, value: unknown): Field => ({
  ...field,
  type: field.type === 'choice' && value && !field.required ? 'search' : field.type,
  initialValue: field.type === 'checkbox' ? isFlagSet(value as Flag) : ((value ?? undefined) as Field['initialValue']),
})
