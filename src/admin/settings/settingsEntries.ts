// A form shows only some entries of a settings record. A save must send the other entries back unchanged.
import { parseJsonObject, parseListOrSingleValue } from '@/common/format/parseJson'
import { containsList, isSuccess, type ApiReply } from '@/common/http/reply'
import { isFlagSet, type Flag } from '@/common/society/records'
import { parseNumber, isNumeric, type Field, type Fields } from '@/common/ui/inputs/fields'

export type SettingValues = Record<string, unknown>

export const createCheckboxField = (label: string, hint?: string): Field => ({
  type: 'checkbox',
  label,
  hint,
  wide: false,
})

export const isSettingOn = (flag: unknown) => flag === 'true' || isFlagSet(flag as Flag)

/**
 * Parses an object. Converts an empty list to an empty object, because the services send `[]` instead of `{}`. Returns
 * undefined for any other value.
 */
export function parseSettingsObject<Value = unknown>(storedValue: unknown): Record<string, Value> | undefined {
  const value = parseJsonObject<Record<string, Value>>(storedValue)
  if (!Array.isArray(value)) return value
  return value.length ? undefined : {}
}

export const joinWithCommas = (list: unknown) => parseListOrSingleValue(list).join(',')

/** Parses a reply of the payment or meter service. Returns an empty record if no settings have been saved yet. */
export function parseSettings(reply: unknown): SettingValues | undefined {
  const { data } = reply as ApiReply<SettingValues>
  if (data?.settings) return parseSettingsObject(data.settings)
  const hasNoSettings = Object.keys(data ?? {}).length === 0 || data?.settings !== undefined
  return hasNoSettings && (isSuccess(reply) || containsList(reply)) ? {} : undefined
}

export function toFieldValues(fields: Fields, stored: SettingValues): SettingValues {
  const toFieldValue = (field: Field, value: unknown) =>
    field.type === 'checkbox' ? isSettingOn(value) : isNumeric(field) ? parseNumber(value) : (value ?? undefined)
  return Object.fromEntries(Object.entries(fields).map(([key, field]) => [key, toFieldValue(field, stored[key])]))
}

export function getChangedFields<Form extends object>(before: Form, after: Form): Partial<Form> {
  const hasChanged = ([key, value]: [string, unknown]) =>
    JSON.stringify(value) !== JSON.stringify(before[key as keyof Form])
  return Object.fromEntries(Object.entries(after).filter(hasChanged)) as Partial<Form>
}

export const replaceBooleans = (trueValue: unknown, falseValue: unknown, edits: object): SettingValues =>
  Object.fromEntries(
    Object.entries(edits).map(([key, value]) => [
      key,
      value === true ? trueValue : value === false ? falseValue : value,
    ]),
  )
