import { expect, test } from 'vitest'
import { parseScannedCode } from './parseScannedCode'

test.each([
  ['../public/-/12=AS=u1', 'asset', 'u1'],
  ['https://host/public/-/12=LC=u1 ', 'location', 'u1'],
  ['ASSET::u1', 'asset', 'u1'],
  ['ASSETu1', 'asset', 'ASSETu1'],
  [' ASu1', 'asset', 'u1'],
  ['LOCATION::u1', 'location', 'u1'],
  ['LCu1', 'location', 'u1'],
  ['u1', 'asset', 'u1'],
  ['asu1', 'asset', 'asu1'],
  ['12=LCu1', 'asset', '12=LCu1'],
  ['a=12=LC=u1', 'asset', 'a=12=LC=u1'],
])('%j names the %s %s', (text, kind, uuid) => {
  expect(parseScannedCode(text)).toEqual({ kind, uuid })
})
