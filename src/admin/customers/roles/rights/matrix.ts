import { decoded } from '@/common/format/decoded'
import type { Letter } from '@/common/rights/hasRight'

/** From a right's key to its letters. Both stand in their stored order, which a save keeps. */
export type Matrix = Record<string, Partial<Record<string, boolean>>>

export interface Right {
  key: string
  name?: string
  is_for_resident?: boolean | number | string
}

/** Reads a stored map such as `{ "BILL.RC": 1 }`. */
export function convertPermissions(stored: unknown): Matrix {
  const matrix: Matrix = Object.create(null)
  for (const [permission, value] of Object.entries(decoded(stored) ?? {})) {
    if (Number(value) !== 1) continue
    const [key = '', letters = ''] = permission.split('.')
    for (const letter of letters) setLetter(matrix, key, letter as Letter, true)
  }
  return matrix
}

export function setLetter(matrix: Matrix, key: string, letter: Letter, isOn: boolean): void {
  matrix[key] = { ...matrix[key], [letter]: isOn }
}

export function permissionMap(matrix: Matrix): Record<string, 1> {
  const permissions = Object.entries(matrix).flatMap(([key, entry]) => {
    const letters = Object.keys(entry).filter((letter) => entry[letter])
    return letters.length ? `${key}.${letters.join('')}` : []
  })
  return Object.fromEntries(permissions.map((permission) => [permission, 1]))
}
