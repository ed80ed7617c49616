import { parseJsonObject } from '@/common/format/decoded'
import { RefusedError } from '@/common/http/reply'
import type { Letter } from '@/common/rights/hasRight'

/** From a right's key to its letters. Both stand in their stored order, which a save keeps. */
export type Matrix = Record<string, Partial<Record<string, boolean>>>

export interface Right {
  key: string
  name?: string
  is_for_resident?: boolean | number | string
}

/** Reads a stored map such as `{ "BILL.RC": 1 }`. A damaged one is no group without rights, and throws. */
export function convertPermissions(stored: unknown): Matrix {
  const matrix: Matrix = Object.create(null)
  const map = parseJsonObject(stored)
  if (!map && /\.[CRUD]/.test(String(stored))) throw new RefusedError()
  for (const [permission, value] of Object.entries(map ?? {})) {
    if (Number(value) !== 1) continue
    const [key = '', letters = ''] = permission.split('.')
    for (const letter of letters) setLetter(matrix, key, letter as Letter, true)
  }
  return matrix
}

export function setLetter(matrix: Matrix, key: string, letter: Letter, isOn: boolean): void {
  matrix[key] = { ...matrix[key], [letter]: isOn }
}

type Change = [key: string, letter: Letter, isOn: boolean]

export function changesBetween(before: Matrix, after: Matrix): Change[] {
  return Object.entries(after).flatMap(([key, entry]) =>
    (Object.keys(entry) as Letter[])
      .filter((letter) => Boolean(entry[letter]) !== Boolean(before[key]?.[letter]))
      .map((letter): Change => [key, letter, Boolean(entry[letter])]),
  )
}

/** A stored map with changes, as a matrix. */
export function withChanges(stored: unknown, changes: readonly Change[]): Matrix {
  const matrix = convertPermissions(stored)
  for (const change of changes) setLetter(matrix, ...change)
  return matrix
}

export function permissionMap(matrix: Matrix): Record<string, 1> {
  const permissions = Object.entries(matrix).flatMap(([key, entry]) => {
    const letters = Object.keys(entry).filter((letter) => entry[letter])
    return letters.length ? `${key}.${letters.join('')}` : []
  })
  return Object.fromEntries(permissions.map((permission) => [permission, 1]))
}
