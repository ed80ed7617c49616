import { expect, test } from 'vitest'
import { withId, withoutId } from './node'

test.each([[3], ['3'], [['3']]])('%j as stored ids stays when another is added, and can be taken away', (ids) => {
  const stored = ids as unknown as number[]
  expect([withId(stored, 11), withId(stored, 3), withoutId(stored, 3)]).toEqual([
    [...[ids].flat(), 11],
    [ids].flat(),
    '',
  ])
})
