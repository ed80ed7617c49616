/** Create, read, update, delete. */
export type RightLetter = 'C' | 'R' | 'U' | 'D'

export type Rights = Record<'create' | 'read' | 'update' | 'delete', boolean>

/** A permission consists of a module's key, a dot and the letters of its rights: "PPM_WRK.CRU". */
export function hasRight(permissions: readonly string[] | undefined, module: string, letter: RightLetter): boolean {
  const letterPattern = new RegExp(`^[A-Z]*${letter}`)
  return Boolean(
    permissions?.some(
      (permission) => permission.startsWith(`${module}.`) && letterPattern.test(permission.slice(module.length + 1)),
    ),
  )
}

export function getRights(permissions: readonly string[] | undefined, module: string): Rights {
  const hasLetter = (letter: RightLetter) => hasRight(permissions, module, letter)
  return { create: hasLetter('C'), read: hasLetter('R'), update: hasLetter('U'), delete: hasLetter('D') }
}
