import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { laidOver } from '@/common/screen/laidOver'
import { isSet, type Flag } from '@/common/society/records'
import { toast } from '@/common/toast'
import { ask } from '@/common/ui/dialogs/ask'
import { blankForm, type Field, type Fields } from '@/common/ui/inputs/fields'
import type { Column } from '@/common/ui/lists/Column'
import type { FormType } from '@/admin/custom-forms/customForm'
import { customFacts, customFieldsOf, customInputs, type CustomValues } from '@/admin/custom-forms/customInputs'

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
    return customFieldsOf(this.type).value ?? []
  }

  /** Loads the fields ahead. The list can do without them, so a failure is only told when somebody opens the dialog. */
  override start(): void {
    void Promise.allSettled([customFieldsOf(this.type).load()])
  }

  columns<Row>(valuesOf: (row: Row) => CustomValues | null | undefined): Column<Row>[] {
    return this.customFields.map((field) => ({
      key: `custom.${field.col_name}`,
      label: field.name ?? '',
      text: (row) => customFacts([field], valuesOf(row) ?? {})[0]![1],
    }))
  }

  /** Values that no field shows are kept, as are those that somebody else has changed meanwhile. */
  async openCutomField({ flat_no, of, values, save }: Filling): Promise<void> {
    const own = await this.newest('fields', customFieldsOf(this.type).load())
    if (!own) return
    if (!own.length) return toast('info', LANG.NO_CUSTOM_FIELDS)

    const filled = (values?: CustomValues | null): Fields =>
      Object.fromEntries(
        Object.entries(customInputs(own, values ?? {})).map(([name, field]) => [name, holding(field, values?.[name])]),
      )
    const shown = (values?: CustomValues | null) => blankForm(filled(values))
    const unit: Field = { type: 'text', label: LANG.FLAT_NO_OF_REQUEST, value: flat_no, disabled: true }
    await ask({
      heading: [LANG.CUSTOM_FIELD_OF_UNIT, of, flat_no].filter(Boolean).join(' | '),
      fields: { flat_no: unit, ...filled(values) },
      ok: LANG.SAVE,
      save: ({ flat_no: _unit, ...typed }) =>
        save((now) => ({ ...now, ...laidOver(shown(now), shown(values), typed) })),
    })
  }
}

/** A choice that was stored can be taken back, unless it is needed. */
const holding = (field: Field, value: unknown): Field => ({
  ...field,
  type: field.type === 'choice' && value && !field.needed ? 'search' : field.type,
  value: field.type === 'checkbox' ? isSet(value as Flag) : ((value ?? undefined) as Field['value']),
})
