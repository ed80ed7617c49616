import { parseJsonObject } from '@/common/format/decoded'
import type { PPMField } from '../records/form'
import type { FieldSettings } from '../records/node'

/** What a record or an add form holds, by field name. */
export type Values = Record<string, unknown>

/** Zero and "off" are values too. */
export const hasValue = (value: unknown) => value != null && value !== ''

export const isSameValue = (one: unknown, other: unknown) =>
  JSON.stringify(one ?? null) === JSON.stringify(other ?? null)

/** The settings that a record keeps for its fields, by field id. */
export function settingsOf({ _custom_field_config: stored }: Values): Record<string, FieldSettings> {
  return parseJsonObject<Record<string, FieldSettings>>(stored) ?? {}
}

/** The service computes this field's value for this record. */
export const isFormula = (field: PPMField, values: Values) => Boolean(settingsOf(values)[field.id]?.is_formula)
