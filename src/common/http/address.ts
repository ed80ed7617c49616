import { SERVICES, settings } from '../settings'

type Scalar = string | number | boolean

/** Undefined and null are left out; a list repeats its key. */
export type Query = Record<string, Scalar | readonly Scalar[] | null | undefined>

/** A path whose values are encoded, so that none can change where it leads: at`comment/${id}`. */
export function at(parts: TemplateStringsArray, ...values: Scalar[]): string {
  return String.raw({ raw: parts }, ...values.map(encodeURIComponent))
}

export function withQuery(address: string, query: Query = {}): string {
  const pairs = Object.entries(query).flatMap(([key, value]) =>
    [value ?? []].flat().map((one) => `${key}=${encodeURIComponent(one)}`),
  )
  if (!pairs.length) return address
  const joint = address.endsWith('?') ? '' : address.includes('?') ? '&' : '?'
  return address + joint + pairs.join('&')
}

export const absolute = (address: string) => new URL(address, location.href).href

export function isBelow(address: string, base: string): boolean {
  return base !== '' && absolute(address).startsWith(absolute(base.replace(/\/?$/, '/')))
}

export const isServiceAddress = (address: string) => SERVICES.some((name) => isBelow(address, settings[name]))

/** An address from a record, fit for a link or a picture: undefined unless it is http(s). */
export function webAddress(address: unknown): string | undefined {
  if (typeof address !== 'string' || !address.trim()) return undefined
  try {
    return /^https?:/.test(absolute(address)) ? address : undefined
  } catch {
    return undefined
  }
}
