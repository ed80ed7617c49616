import { expect, test } from 'vitest'
import { errormsg } from './errorCodes'
import { getRefusalReasons } from './refusalReasons'

const { ERBL01: areaMissing, ERBL02: loadMissing } = errormsg

test.each([
  [{ message: 'Not billed', data: [['ERBL01', 'ERBLANK'], 'ERNEW'] }, ['Not billed', areaMissing, 'ERNEW']],
  [
    { message: 'ERBL02', data: [], metadata: { errors: { A1: ['ERBL01', 'ERBL02'] } } },
    [loadMissing, `A1: ${areaMissing}; ${loadMissing}`],
  ],
  [{ message: '', metadata: 'In use' }, ['In use']],
  [{ metadata: { count: 3 } }, []],
])('the reasons of %j', (reply, lines) => {
  expect(getRefusalReasons(reply)).toEqual(lines)
})
