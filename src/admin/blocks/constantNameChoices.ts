import { getNameTable } from '@/common/society/globalCons'
import { toChoices } from '@/common/ui/inputs/selection'

/**
 * Choices for requests that need a name instead of an id, such as a tower's name. Each name appears once, because a
 * cluster and its only tower may have the same name.
 */
export const getConstantNameChoices = (...types: string[]) =>
  toChoices([...new Set(Object.values<string>(Object.assign({}, ...types.map(getNameTable))))])
