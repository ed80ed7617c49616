// The forms that a society extends with fields of its own, as the form service keeps them.
import { parseJsonObject } from '@/common/format/decoded'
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

export interface Rule {
  required?: 0 | 1
  searchable?: 0 | 1
  pre_condition?: unknown
  length?: number | string
  group_id?: number | string
}

export interface CustomField {
  /** Missing until it has been saved. */
  id?: number
  form_id?: number
  society_id?: number
  name?: string
  /** The key under which records keep its value. Never changed once it is set. */
  col_name?: string | null
  /** "Date", "Text", "Multiple", "Number" or "Toggle"; a built-in field may bring another. */
  type: string
  /** The choices of a "Multiple" field, as JSON text. */
  option?: string | null
  default_value?: unknown
  order?: number | string
  is_enable?: Flag
  is_system?: Flag
  /** JSON text, but for the body of a form's save. */
  rule?: string | Rule | null
  data?: { mandatory?: boolean } | null
}

export const ruleOf = (field: CustomField): Rule => parseJsonObject<Rule>(field.rule) ?? {}

/** A copy with these rules changed and all others kept, for `updateSingleField`. */
export const withRule = <Field extends CustomField>(field: Field, change: Rule): Field => ({
  ...field,
  rule: JSON.stringify({ ...ruleOf(field), ...change }),
})

export const inOrder = <Field extends CustomField>(fields: readonly Field[]): Field[] =>
  fields.toSorted((one, other) => Number(one.order ?? 0) - Number(other.order ?? 0))

export const isSharedDefault = (fields: readonly CustomField[]) =>
  fields.some(({ society_id }) => String(society_id) === '0')

/** Gives each shown, added field that lacks one a column name. Hand in the hidden fields too: their names are taken. */
export function withColumnNames<Field extends CustomField>(fields: readonly Field[]): Field[] {
  const taken = new Set(fields.map(({ col_name }) => col_name))
  return fields.map((field) => {
    if (field.col_name || isFlagSet(field.is_system) || !isFlagSet(field.is_enable)) return field
    let col_name = field.name?.toLowerCase().replaceAll(' ', '_') || 'col_name'
    while (taken.has(col_name)) col_name = nextName(col_name)
    taken.add(col_name)
    return { ...field, col_name }
  })
}

function nextName(name: string): string {
  const [, stem = name, number = 0] = /^(.*)_(\d+)$/.exec(name) ?? []
  return `${stem}_${BigInt(number) + 1n}`
}
