import { expect, test } from 'vitest'
import { addId, removeId } from './node'

test.each([[3], ['3'], [['3']]])('an id can be added to the stored ids %j and removed from them', (ids) => {
  const stored = ids as unknown as number[]
  expect([addId(stored, 11), addId(stored, 3), removeId(stored, 3)]).toEqual([[...[ids].flat(), 11], [ids].flat(), ''])
})
