import { namesOf } from '@/common/society/globalCons'

/** The society's constants of these types, for the calls that take them by name. */
export const nameChoices = (...types: string[]) =>
  Object.values<string>(Object.assign({}, ...types.map(namesOf))).map((name) => ({ value: name, label: name }))
