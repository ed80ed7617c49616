import { getSafeItems } from './values'

/** The methods that stored HTML can call. They don't change the value that they are called on, and take no callback. */
const TEXT_METHODS =
  'indexOf includes startsWith endsWith split slice substring substr charAt trim toUpperCase toLowerCase'
const ALLOWED_METHODS = {
  string: TEXT_METHODS.split(' '),
  number: ['toFixed'],
  list: ['indexOf', 'includes', 'slice', 'join'],
}

/** Returns undefined if the value is missing, so that a missing field causes no error. */
export function callMethod(value: unknown, name: string, args: unknown[]): unknown {
  if (value == null) return undefined
  const kind = Array.isArray(value) ? 'list' : typeof value
  if (!ALLOWED_METHODS[kind as keyof typeof ALLOWED_METHODS]?.includes(name))
    throw new Error(`There is no method "${name}".`)
  const target = kind === 'list' ? getSafeItems(value) : value
  return Reflect.apply(Object(target)[name], target, args)
}
