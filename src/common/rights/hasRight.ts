/** Create, read, update, delete. */
export type Letter = 'C' | 'R' | 'U' | 'D'

export type Rights = Record<'create' | 'read' | 'update' | 'delete', boolean>

/** A permission is a module's key, a point and letters: "PPM_WRK.CRU". */
export function hasRight(permissions: readonly string[] | undefined, module: string, letter: Letter): boolean {
  const letters = new RegExp(`^[A-Z]*${letter}`)
  return Boolean(
    permissions?.some((held) => held.startsWith(`${module}.`) && letters.test(held.slice(module.length + 1))),
  )
}

export function getRights(permissions: readonly string[] | undefined, module: string): Rights {
  const has = (letter: Letter) => hasRight(permissions, module, letter)
  return { create: has('C'), read: has('R'), update: has('U'), delete: has('D') }
}
