import { createPeriodInputs, type SearchInput, type SearchKind, type SearchValue } from './searchKinds'

export type NamedInput = SearchInput & { name: string }

export interface HeaderKind extends SearchKind {
  inputs: readonly NamedInput[]
  canExport?: boolean
}

/** Besides the fields below, contains the value of each input under the input's name, such as `From` or `Unit`. */
export interface HeaderSearch extends Record<string, SearchValue | undefined> {
  PageNo: number
  Export?: boolean
}

export const createNamedPeriodInputs = (): NamedInput[] =>
  createPeriodInputs().map((input, at) => ({ ...input, name: at ? 'To' : 'From' }))

export function createFirstPageSearch(inputs: readonly NamedInput[], values: readonly SearchValue[]): HeaderSearch {
  const filledInputs = inputs.map(({ name }, at) => [name, values[at] ?? '']).filter(([, value]) => value !== '')
  return { PageNo: 1, ...Object.fromEntries(filledInputs) }
}
