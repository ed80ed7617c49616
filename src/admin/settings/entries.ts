// Settings are stored as records of which a form shows only some entries. The rest must go back as it came.
import { parseJsonObject, parseListOrSingle } from '@/common/format/decoded'
import { containsList, isSuccess, type ApiReply } from '@/common/http/reply'
import { isFlagSet, type Flag } from '@/common/society/records'
import { parseNumber, isNumeric, type Field, type Fields } from '@/common/ui/inputs/fields'

export type Entries = Record<string, unknown>

export const tick = (label: string, hint?: string): Field => ({ type: 'checkbox', label, hint, wide: false })

export const isSettingOn = (flag: unknown) => flag === 'true' || isFlagSet(flag as Flag)

/** A map, which arrives as a list while it is empty. Undefined for anything else. */
export function parseMap<Value = unknown>(sent: unknown): Record<string, Value> | undefined {
  const value = parseJsonObject<Record<string, Value>>(sent)
  if (!Array.isArray(value)) return value
  return value.length ? undefined : {}
}

/** A list as the comma-separated text in which it is edited. */
export const joined = (list: unknown) => parseListOrSingle(list).join(',')

/** The settings in a reply of the payment or meter service; empty for a society that has saved none yet. */
export function parseSettings(reply: unknown): Entries | undefined {
  const { data } = reply as ApiReply<Entries>
  if (data?.settings) return parseMap(data.settings)
  const holdsNone = Object.keys(data ?? {}).length === 0 || data?.settings !== undefined
  return holdsNone && (isSuccess(reply) || containsList(reply)) ? {} : undefined
}

/** What each field shows of a record. */
export function shownIn(fields: Fields, stored: Entries): Entries {
  const shown = (field: Field, value: unknown) =>
    field.type === 'checkbox' ? isSettingOn(value) : isNumeric(field) ? parseNumber(value) : (value ?? undefined)
  return Object.fromEntries(Object.entries(fields).map(([key, field]) => [key, shown(field, stored[key])]))
}

export function getChangedFields<Form extends object>(before: Form, after: Form): Partial<Form> {
  const differs = ([key, value]: [string, unknown]) =>
    JSON.stringify(value) !== JSON.stringify(before[key as keyof Form])
  return Object.fromEntries(Object.entries(after).filter(differs)) as Partial<Form>
}

/** Each service has its own way to write a tick. */
export const withTicksAs = (on: unknown, off: unknown, edits: object): Entries =>
  Object.fromEntries(Object.entries(edits).map(([key, is]) => [key, is === true ? on : is === false ? off : is]))
