// What markup may see and change of a value. Every reading and writing of an expression passes through here.

import { removeToken } from './withoutToken'

export type Values = Record<string, unknown>

export const isRecord = (value: unknown): value is Values =>
  typeof value === 'object' && value !== null && [Object.prototype, null].includes(Object.getPrototypeOf(value))

const hasMembers = (value: unknown): value is Values => isRecord(value) || Array.isArray(value)

/** Functions, class instances, elements and windows read as nothing. A date can be passed on, but has no members. */
export function visible(value: unknown): unknown {
  if (typeof value === 'string') return removeToken(value)
  return Object(value) !== value || hasMembers(value) || value instanceof Date ? value : undefined
}

/** The token has one name in a user's record, and another where a reply repeats the request's query. */
const REFUSED = ['prototype', 'api_token', 'api-token']

export const isRefused = (name: string) => name in Object.prototype || name.startsWith('__') || REFUSED.includes(name)

/** A text or a number as itself; a record, which has no words of its own, as nothing. */
export function toText(value: unknown): string {
  if (Array.isArray(value)) return value.map(toText).join(',')
  if (value instanceof Date) return value.toJSON() ?? ''
  if (typeof value === 'string') return removeToken(value)
  return value == null || Object(value) === value || Number.isNaN(value) ? '' : String(value)
}

export function toSafeKey(value: unknown): string {
  const key = toText(value)
  if (isRefused(key)) throw new Error(`The name "${key}" is refused.`)
  return key
}

const LONGEST = 100_000

function checkLength(length: number): void {
  if (length > LONGEST) throw new Error('A text or a list of this length is refused.')
}

/** For what markup makes. A few doublings are few steps, and would fill the memory. */
export function bounded<T>(value: T): T {
  if (typeof value === 'string' || Array.isArray(value)) checkLength(value.length)
  return value
}

/** For what markup hands to our own code, which may use it as a key or as a path of keys. */
export function assertHarmless<T>(value: T): T {
  const text = toText(value)
  if (Array.isArray(value)) checkLength(text.length)
  text.split(/[.,[\]'"]/).forEach(toSafeKey)
  return value
}

export function getMember(holder: unknown, key: string): unknown {
  if (typeof holder !== 'string' && !hasMembers(holder)) return undefined
  // Read first: Vue does not track `hasOwn`, and the member may arrive later.
  const value = (holder as Values)[key]
  return Object.hasOwn(Object(holder), key) ? visible(value) : undefined
}

export function entriesOf(holder: unknown): [key: string | number, value: unknown][] {
  if (!hasMembers(holder)) return []
  return Object.entries(holder)
    .filter(([key]) => !isRefused(key))
    .map(([key, value]) => [Array.isArray(holder) ? Number(key) : key, visible(value)])
}

export const itemsOf = (holder: unknown) => entriesOf(holder).map(([, item]) => item)

/** What markup cannot see, it cannot replace. */
export function replace(holder: Values, key: string, value: unknown): void {
  if (visible(holder[key]) !== holder[key] && !Number.isNaN(holder[key]))
    throw new Error(`"${key}" cannot be assigned.`)
  holder[key] = value
}

export function setMember(holder: unknown, key: string, value: unknown): void {
  if (!hasMembers(holder)) throw new Error(`There is no record to hold "${key}".`)
  if (Array.isArray(holder)) checkLength(Number(key === 'length' ? value : key))
  replace(holder, key, value)
}
