// Decides which values the expressions in stored HTML can read and change. All expressions use these functions.

import { removeSessionToken } from './removeSessionToken'

export type Values = Record<string, unknown>

export const isRecord = (value: unknown): value is Values =>
  typeof value === 'object' && value !== null && [Object.prototype, null].includes(Object.getPrototypeOf(value))

const isRecordOrArray = (value: unknown): value is Values => isRecord(value) || Array.isArray(value)

/**
 * Returns undefined for functions, elements, windows and class instances other than dates. Removes the session's token
 * from a text.
 */
export function toSafeValue(value: unknown): unknown {
  if (typeof value === 'string') return removeSessionToken(value)
  return Object(value) !== value || isRecordOrArray(value) || value instanceof Date ? value : undefined
}

/** The session's token is `api_token` in the record of a user, and `api-token` in the query of a request. */
const FORBIDDEN_NAMES = ['prototype', 'api_token', 'api-token']

export const isForbiddenName = (name: string) =>
  name in Object.prototype || name.startsWith('__') || FORBIDDEN_NAMES.includes(name)

export function toText(value: unknown): string {
  if (Array.isArray(value)) return value.map(toText).join(',')
  if (value instanceof Date) return value.toJSON() ?? ''
  if (typeof value === 'string') return removeSessionToken(value)
  return value == null || Object(value) === value || Number.isNaN(value) ? '' : String(value)
}

export function toSafeKey(value: unknown): string {
  const key = toText(value)
  if (isForbiddenName(key)) throw new Error(`The name "${key}" is refused.`)
  return key
}

const MAX_LENGTH = 100_000

function assertAllowedLength(length: number): void {
  if (length > MAX_LENGTH) throw new Error('A text or a list of this length is refused.')
}

/**
 * Refuses a long text or list that stored HTML has created. By doubling a text, stored HTML could soon fill the memory.
 */
export function assertNotTooLong<T>(value: T): T {
  if (typeof value === 'string' || Array.isArray(value)) assertAllowedLength(value.length)
  return value
}

/**
 * Checks a value that stored HTML passes to our own code. That code may use the value as a key or as a path of keys, so
 * keys such as `__proto__` and `api_token` are refused.
 */
export function assertNoForbiddenNames<T>(value: T): T {
  const text = toText(value)
  if (Array.isArray(value)) assertAllowedLength(text.length)
  text.split(/[.,[\]'"]/).forEach(toSafeKey)
  return value
}

export function getSafeOwnProperty(object: unknown, key: string): unknown {
  if (typeof object !== 'string' && !isRecordOrArray(object)) return undefined
  // The value is read first, because Vue does not track `hasOwn`. Otherwise, a member that is added later would not be
  // shown.
  const value = (object as Values)[key]
  return Object.hasOwn(Object(object), key) ? toSafeValue(value) : undefined
}

export function getSafeEntries(object: unknown): [key: string | number, value: unknown][] {
  if (!isRecordOrArray(object)) return []
  return Object.entries(object)
    .filter(([key]) => !isForbiddenName(key))
    .map(([key, value]) => [Array.isArray(object) ? Number(key) : key, toSafeValue(value)])
}

export const getSafeItems = (object: unknown) => getSafeEntries(object).map(([, item]) => item)

/**
 * Throws if the old value is hidden from stored HTML, such as a function, because stored HTML must not replace such a
 * value.
 */
export function replaceReadableProperty(object: Values, key: string, value: unknown): void {
  if (toSafeValue(object[key]) !== object[key] && !Number.isNaN(object[key]))
    throw new Error(`"${key}" cannot be assigned.`)
  object[key] = value
}

export function setProperty(object: unknown, key: string, value: unknown): void {
  if (!isRecordOrArray(object)) throw new Error(`There is no record to hold "${key}".`)
  if (Array.isArray(object)) assertAllowedLength(Number(key === 'length' ? value : key))
  replaceReadableProperty(object, key, value)
}
