// The records of the form service: forms to which a society can add its own fields.
import { parseJsonObject } from '@/common/format/parseJson'
import { isFlagSet, type Flag } from '@/common/society/records'

export type FormType =
  | 'GUARD_REGISTRATION'
  | 'SELF_REGISTRATION'
  | 'BILL_PLAN_FORM'
  | 'TENANT_FORM'
  | 'USER_CHARGE_FORM'
  | 'USER_INDV_CHARGE_FORM'
  | 'UNIT_OWNER_FORM'

export interface CustomForm {
  id: number
  type: FormType
  /** 0 for the default form, which all societies share. */
  society_id: number
}

export interface FieldRules {
  required?: 0 | 1
  searchable?: 0 | 1
  pre_condition?: unknown
  length?: number | string
  group_id?: number | string
}

export interface CustomField {
  /** Missing until the field has been saved. */
  id?: number
  form_id?: number
  society_id?: number
  name?: string
  /** The key of the field's value in a record's `data`. It never changes, otherwise the stored values would be lost. */
  col_name?: string | null
  /** "Date", "Text", "Multiple", "Number" or "Toggle". Built-in fields may have other types. */
  type: string
  /** The choices of a "Multiple" field, as JSON text. */
  option?: string | null
  default_value?: unknown
  order?: number | string
  is_enable?: Flag
  is_system?: Flag
  /** JSON text, except in requests that save a form with its fields. */
  rule?: string | FieldRules | null
  data?: { mandatory?: boolean } | null
}

export const parseRules = (field: CustomField): FieldRules => parseJsonObject<FieldRules>(field.rule) ?? {}

export const mergeRules = <Field extends CustomField>(field: Field, changedRules: FieldRules): Field => ({
  ...field,
  rule: JSON.stringify({ ...parseRules(field), ...changedRules }),
})

export const sortByOrder = <Field extends CustomField>(fields: readonly Field[]): Field[] =>
  fields.toSorted((one, other) => Number(one.order ?? 0) - Number(other.order ?? 0))

export const containsSharedFields = (fields: readonly CustomField[]) =>
  fields.some(({ society_id }) => String(society_id) === '0')

/** Creates the missing column names of shown fields. Pass the hidden fields too, so that no name is used twice. */
export function addMissingColumnNames<Field extends CustomField>(fields: readonly Field[]): Field[] {
  const usedNames = new Set(fields.map(({ col_name }) => col_name))
  return fields.map((field) => {
    if (field.col_name || isFlagSet(field.is_system) || !isFlagSet(field.is_enable)) return field
    let col_name = field.name?.toLowerCase().replaceAll(' ', '_') || 'col_name'
    while (usedNames.has(col_name)) col_name = incrementName(col_name)
    usedNames.add(col_name)
    return { ...field, col_name }
  })
}

function incrementName(name: string): string {
  const [, stem = name, number = 0] = /^(.*)_(\d+)$/.exec(name) ?? []
  return `${stem}_${BigInt(number) + 1n}`
}
