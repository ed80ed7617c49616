import { parseJsonObject } from '@/common/format/parseJson'
import type { PPMField } from '../records/form'
import type { FieldSettings } from '../records/node'

/** The values of a record or a form, by field name. */
export type Values = Record<string, unknown>

/** 0 and false count as values. */
export const hasValue = (value: unknown) => value != null && value !== ''

export const isSameValue = (one: unknown, other: unknown) =>
  JSON.stringify(one ?? null) === JSON.stringify(other ?? null)

/** The keys are the ids of the fields. */
export function getFieldSettings({ _custom_field_config: storedSettings }: Values): Record<string, FieldSettings> {
  return parseJsonObject<Record<string, FieldSettings>>(storedSettings) ?? {}
}

export const isComputedField = (field: PPMField, values: Values) =>
  Boolean(getFieldSettings(values)[field.id]?.is_formula)
