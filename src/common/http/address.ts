import { SERVICES, settings } from '../settings'

type Scalar = string | number | boolean

/**
 * The query parameters of an address. Undefined and null are left out. A list becomes several parameters with one key.
 */
export type Query = Record<string, Scalar | readonly Scalar[] | null | undefined>

/** Builds a path and encodes its values, so that no value can add a "/" or a query: encodedPath`comment/${id}`. */
export function encodedPath(parts: TemplateStringsArray, ...values: Scalar[]): string {
  return String.raw({ raw: parts }, ...values.map(encodeURIComponent))
}

export function withQuery(address: string, query: Query = {}): string {
  const pairs = Object.entries(query).flatMap(([key, value]) =>
    [value ?? []].flat().map((one) => `${key}=${encodeURIComponent(one)}`),
  )
  if (!pairs.length) return address
  const separator = address.endsWith('?') ? '' : address.includes('?') ? '&' : '?'
  return address + separator + pairs.join('&')
}

export const toAbsoluteUrl = (address: string) => new URL(address, location.href).href

export function isUrlWithin(address: string, base: string): boolean {
  return base !== '' && toAbsoluteUrl(address).startsWith(toAbsoluteUrl(base.replace(/\/?$/, '/')))
}

export const isServiceAddress = (address: string) => SERVICES.some((name) => isUrlWithin(address, settings[name]))

export function toWebAddress(address: unknown): string | undefined {
  if (typeof address !== 'string' || !address.trim()) return undefined
  try {
    return /^https?:/.test(toAbsoluteUrl(address)) ? address : undefined
  } catch {
    return undefined
  }
}
