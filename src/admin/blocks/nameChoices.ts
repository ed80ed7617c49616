import { getNames } from '@/common/society/globalCons'
import { toChoices } from '@/common/ui/inputs/selection'

/** The society's constants of these types, for the calls that take them by name: a cluster and its only tower may share one. */
export const getConstantChoices = (...types: string[]) =>
  toChoices([...new Set(Object.values<string>(Object.assign({}, ...types.map(getNames))))])
