import { itemsOf } from './values'

/** Only methods that do not change their value and take no function. */
const OF_TEXT = 'indexOf includes startsWith endsWith split slice substring substr charAt trim toUpperCase toLowerCase'
const METHODS = { string: OF_TEXT.split(' '), number: ['toFixed'], list: ['indexOf', 'includes', 'slice', 'join'] }

/** A method of what is missing gives nothing, as a missing path does. */
export function callMethod(value: unknown, name: string, given: unknown[]): unknown {
  if (value == null) return undefined
  const kind = Array.isArray(value) ? 'list' : typeof value
  if (!METHODS[kind as keyof typeof METHODS]?.includes(name)) throw new Error(`There is no method "${name}".`)
  const target = kind === 'list' ? itemsOf(value) : value
  return Reflect.apply(Object(target)[name], target, given)
}
