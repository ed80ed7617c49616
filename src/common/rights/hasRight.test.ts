import { expect, test } from 'vitest'
import { hasRight } from './hasRight'

test.each([
  ['PPM_WRK.CRU', true],
  ['PPM_WRK.CR', false],
  ['PPM_WRKX.U', false],
  ['XPPM_WRK.U', false],
  ['PPM_WRK.R,COM.U', false],
])('%s grants updates of PPM_WRK: %s', (permission, grants) => {
  expect(hasRight([permission], 'PPM_WRK', 'U')).toBe(grants)
})
