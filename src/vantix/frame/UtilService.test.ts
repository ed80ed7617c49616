import { expect, test } from 'vitest'
import type { FieldRule } from '../records/form'
import { checkRequiredFields, dateAndTimeDiff, getFieldValues, getUrl } from './UtilService'

test('a required field is missing if it is empty, but not if the form does not contain it', () => {
  const data = { Name: '', Priority: 0, Status: '', Type: 'PLANNED' }
  expect(checkRequiredFields(['Name', 'Priority', 'Type', 'Due Date'], data)).toEqual(['Name', 'Priority'])
})

const rule = (action: FieldRule['action'], what: string, ...how: string[]) => ({ action, what, how })

test.each([
  [[rule('update:number', 'C', 'A', '-', 'B')], { A: 12, B: 4, Note: '' }, { C: 8 }],
  [[rule('update:number', 'C', 'A', '+', 'B')], { A: '12', B: '0' }, { C: 12 }],
  [[rule('update:number', 'C', 'A', '-', 'B')], { A: 48300.9, B: 48214.6 }, { C: 86.3 }],
  [[rule('update:number', 'C', 'A', '/', 'B')], { A: 12, B: 0 }, {}],
  [[rule('update:number', 'C', 'A', '*', 'B')], { A: 12, B: '' }, {}],
  [
    [rule('update:number', 'C', 'A', '-', 'B'), rule('update:number', 'D', 'C', '*', 'B')],
    { A: 5, B: 2 },
    { C: 3, D: 6 },
  ],
  [[rule('update:date', 'C', 'A', '-', 'B')], { A: '2026-03-01T11:30', B: '2026-03-01T10:00' }, { C: 1 }],
])('computed fields, case %#', (action_event, data, computed) => {
  const { A, B, ...rest } = getFieldValues({ data: { action_event } }, data)
  expect(rest).toEqual(computed)
})

test('encodes the values that are inserted into an address', () => {
  expect(getUrl('#METER_SRV#unit/#UNIT#?u=#UNIT#&k=#OTHER#', { UNIT: 'A/1&x' })).toBe(
    '/demo/meter/unit/A%2F1%26x?u=A%2F1%26x&k=#OTHER#',
  )
})

test('splits a time span into days, hours and minutes', () => {
  expect(dateAndTimeDiff('2026-01-01 10:00', '2026-01-03 13:20')).toMatchObject({
    month: 0,
    day: 2,
    hours: 3,
    minute: 20,
  })
})
