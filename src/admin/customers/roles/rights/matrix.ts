import { parseJsonObject } from '@/common/format/decoded'
import { RefusedError } from '@/common/http/reply'
import type { RightLetter } from '@/common/rights/hasRight'

/** From a right's key to its letters. Both stand in their stored order, which a save keeps. */
export type PermissionMatrix = Record<string, Partial<Record<string, boolean>>>

export interface Right {
  key: string
  name?: string
  is_for_resident?: boolean | number | string
}

/** Reads a stored map such as `{ "BILL.RC": 1 }`. A damaged one is no group without rights, and throws. */
export function convertPermissions(stored: unknown): PermissionMatrix {
  const matrix: PermissionMatrix = Object.create(null)
  const map = parseJsonObject(stored)
  if (!map && /\.[CRUD]/.test(String(stored))) throw new RefusedError()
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
  return Object.entries(after).flatMap(([key, entry]) =>
    (Object.keys(entry) as RightLetter[])
      .filter((letter) => Boolean(entry[letter]) !== Boolean(before[key]?.[letter]))
      .map((letter): PermissionChange => [key, letter, Boolean(entry[letter])]),
  )
}

/** A stored map with changes, as a matrix. */
export function applyPermissionChanges(stored: unknown, changes: readonly PermissionChange[]): PermissionMatrix {
  const matrix = convertPermissions(stored)
  for (const change of changes) setLetter(matrix, ...change)
  return matrix
}

export function toPermissionMap(matrix: PermissionMatrix): Record<string, 1> {
  const permissions = Object.entries(matrix).flatMap(([key, entry]) => {
    const letters = Object.keys(entry).filter((letter) => entry[letter])
    return letters.length ? `${key}.${letters.join('')}` : []
  })
  return Object.fromEntries(permissions.map((permission) => [permission, 1]))
}
