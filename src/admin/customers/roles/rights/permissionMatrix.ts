import { parseJsonObject } from '@/common/format/parseJson'
import { UserFacingError } from '@/common/http/reply'
import type { RightLetter } from '@/common/rights/hasRight'

/**
 * The permissions of a role. For example, `{ BILL: { R: true, C: true } }` allows the role to read and create bills,
 * and is stored as `BILL.RC`, with the letters in the same order.
 */
export type PermissionMatrix = Record<string, Partial<Record<string, boolean>>>

export interface Right {
  key: string
  name?: string
  is_for_resident?: boolean | number | string
}

/** Parses permissions such as `{ "BILL.RC": 1 }`. Throws if the text is damaged, instead of returning no rights. */
export function convertPermissions(storedPermissions: unknown): PermissionMatrix {
  const matrix: PermissionMatrix = Object.create(null)
  const map = parseJsonObject(storedPermissions)
  if (!map && /\.[CRUD]/.test(String(storedPermissions))) throw new UserFacingError()
  for (const [permission, value] of Object.entries(map ?? {})) {
    if (Number(value) !== 1) continue
    const [key = '', letters = ''] = permission.split('.')
    for (const letter of letters) setLetter(matrix, key, letter as RightLetter, true)
  }
  return matrix
}

export function setLetter(matrix: PermissionMatrix, key: string, letter: RightLetter, isOn: boolean): void {
  matrix[key] = { ...matrix[key], [letter]: isOn }
}

type PermissionChange = [key: string, letter: RightLetter, isOn: boolean]

export function getPermissionChanges(before: PermissionMatrix, after: PermissionMatrix): PermissionChange[] {
  return Object.entries(after).flatMap(([key, rightsByLetter]) =>
    (Object.keys(rightsByLetter) as RightLetter[])
      .filter((letter) => Boolean(rightsByLetter[letter]) !== Boolean(before[key]?.[letter]))
      .map((letter): PermissionChange => [key, letter, Boolean(rightsByLetter[letter])]),
  )
}

/** `storedPermissions` has the service's format, such as `{ "BILL.RC": 1 }`. */
export function applyPermissionChanges(
  storedPermissions: unknown,
  changes: readonly PermissionChange[],
): PermissionMatrix {
  const matrix = convertPermissions(storedPermissions)
  for (const change of changes) setLetter(matrix, ...change)
  return matrix
}

export function toPermissionMap(matrix: PermissionMatrix): Record<string, 1> {
  const permissions = Object.entries(matrix).flatMap(([key, rightsByLetter]) => {
    const letters = Object.keys(rightsByLetter).filter((letter) => rightsByLetter[letter])
    return letters.length ? `${key}.${letters.join('')}` : []
  })
  return Object.fromEntries(permissions.map((permission) => [permission, 1]))
}
