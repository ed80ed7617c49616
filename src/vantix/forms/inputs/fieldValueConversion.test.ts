import { expect, test } from 'vitest'
import { getInputTypeAndText, parseFieldValue } from './fieldValueConversion'

test.each([
  ['number', 0, 'number', '0'],
  ['currency', 'about 400', 'text', 'about 400'],
  ['date', '', 'date', ''],
  ['date', '2025-03-04 10:00:00', 'date', '2025-03-04'],
  ['date', '04/03/2025', 'text', '04/03/2025'],
  ['datetime', '2025-03-04 10:30:00', 'datetime-local', '2025-03-04T10:30'],
] as const)('a %s field always shows its stored value %j', (field, value, type, text) => {
  expect(getInputTypeAndText(field, value)).toEqual({ type, text })
})

test.each([
  ['currency', '12.50', 12.5],
  ['number', '', ''],
  ['text', '007', '007'],
] as const)('in a %s field, "%s" is stored as %j', (type, text, value) => {
  expect(parseFieldValue(type, text)).toBe(value)
})
