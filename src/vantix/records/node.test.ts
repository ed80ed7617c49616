import { expect, test } from 'vitest'
import { withId, withoutId } from './node'

test('an id that is stored by itself stays when another is added, and can be taken away', () => {
  const stored = 3 as unknown as number[]
  expect([withId(stored, 11), withoutId(stored, 3)]).toEqual([[3, 11], ''])
})
