import { expect, test } from 'vitest'
import { mergeChanges } from './mergeChanges'

test.each<[string, object, object, object, object]>([
  ['a field', { a: 1, b: 1 }, { a: 1, b: 1 }, { a: 1, b: 2 }, { a: 9, b: 2 }],
  ['an emptied and a removed field', { a: 1, b: 1, c: 1 }, { a: 1, b: 1, c: 1 }, { a: 1, b: null }, { a: 9, b: null }],
  ['a field without a value', { a: undefined, b: 1 }, { a: undefined, b: 1 }, { b: 2 }, { a: 9, b: 2 }],
  ['a nested setting', { s: { x: 1, y: 1 } }, { s: { x: 1, y: 1 } }, { s: { x: 1, y: 2 } }, { s: { x: 9, y: 2 } }],
  [
    'a key that replaces another one',
    { s: { x: 1, y: 1 } },
    { s: { x: 1, y: 1 } },
    { s: { z: 1, y: 1 } },
    { s: { y: 1, z: 1 } },
  ],
  ['a new section', {}, {}, { s: { y: 2 } }, { s: { x: 9, y: 2 } }],
  ['a list of ids', { ids: [1, 2, 3] }, { ids: [1, 2, 3] }, { ids: [1, 3, 4] }, { ids: [3, 4, 9] }],
  [
    'records with ids',
    { rows: [{ id: 1, n: 1, m: 1 }, { id: 2 }] },
    { rows: [{ id: 1, n: 1, m: 1 }, { id: 2 }] },
    { rows: [{ id: 1, n: 2, m: 1 }] },
    { rows: [{ id: 1, n: 2, m: 9 }, { id: 3 }] },
  ],
  [
    'a record that occurs twice',
    { parts: [{ id: 1, n: 1 }, { id: 1 }] },
    { parts: [{ id: 1, n: 1 }, { id: 1 }] },
    { parts: [{ id: 1, n: 2 }, { id: 1 }, { id: 2 }] },
    { parts: [{ id: 1, n: 2 }, { id: 1 }, { id: 2 }, { id: 9 }] },
  ],
  [
    'records with names',
    { levels: [{ name: 'Late', n: 1 }] },
    { levels: [{ name: 'Late', n: 1 }] },
    { levels: [{ name: 'Late', n: 1 }, { name: 'Severe' }] },
    { levels: [{ name: 'Late', n: 9 }, { name: 'Severe' }] },
  ],
  ['an ordered list', { slabs: [{ to: 5 }] }, { slabs: [{ to: 5 }] }, { slabs: [{ to: 6 }] }, { slabs: [{ to: 6 }] }],
])('%s', (_, stored, before, after, expected) => {
  // Meanwhile a colleague has set some values to 9, removed the id 1, and added the id 9 and the records 3 and 9.
  const changes: Record<string, unknown> = {
    a: 9,
    s: { x: 9, y: 1 },
    ids: [2, 3, 9],
    rows: [{ id: 1, n: 1, m: 9 }, { id: 2 }, { id: 3 }],
    parts: [{ id: 1, n: 1 }, { id: 1 }, { id: 9 }],
    levels: [{ name: 'Late', n: 9 }],
  }
  const isTheirs = (key: string) => key in stored || (key === 's' && 's' in after)
  const theirs = Object.fromEntries(Object.entries(changes).filter(([key]) => isTheirs(key)))
  expect(mergeChanges<object>({ ...stored, ...theirs }, before, after)).toEqual(expected)
  expect(JSON.stringify(mergeChanges<object>(stored, before, after)), 'without changes by others').toBe(
    JSON.stringify(after),
  )
})

test.each([
  [['a'], '', ['b'], ['b', 'a']],
  [['a', 'b'], ['a'], '', ['b']],
  ['', ['a', 'b'], ['a'], ''],
  [['1', '2', '3'], [1, 2], [1], ['1', '3']],
  [null, 0, null, null],
])('the current value %j, which the person changed from %j to %j, becomes %j', (current, before, after, expected) => {
  expect(mergeChanges<unknown>(current, before, after)).toEqual(expected)
})
