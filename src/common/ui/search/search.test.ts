import { expect, test } from 'vitest'
import { today } from '@/common/format/dates'
import { createFirstPageSearch, createNamedPeriodInputs } from './headerSearch'
import { queryString } from './queryString'
import {
  getInitialValues,
  trimSearchValues,
  createSearchInputs,
  describeSearch,
  findOnlyMatchingUnit,
} from './searchKinds'

test.each([
  ['Date', [new Date(2024, 2, 5), '2024-03-09'], '/2024-03-05/2024-03-09'],
  ['Dates', ['7', '2024-03-05', '2024-03-09', 0], '/7/2024-03-05/2024-03-09/0'],
  ['YearMonth', ['2024-03', ''], '/202403'],
  ['YearMonths', ['2024-03-31', 4, 5], '/202403/4'],
  ['Common', [7], '/7/null/null'],
  ['Common', [7, '2024-03-05'], '/7/2024-03-05/null'],
  ['Common', [7, '', '2024-03-09'], '/7/null/2024-03-09'],
  ['All', [0], '/0'],
  ['Flat', ['A/1?x#', 0], '/A%2F1%3Fx%23/0'],
  ['Phone', ['+91 98000-00001'], '/9800000001'],
])('a search by %s with %j becomes the end of a path', (kind, inputs, query) => {
  expect(queryString(kind, inputs)).toEqual({ query })
})

test.each([
  ['Date', ['2024-03-05', '']],
  ['Date', ['', '2024-03-05']],
  ['Flat', ['  ']],
  ['Number', ['..']],
])('a search by %s with %j is incomplete', (kind, values) => {
  expect(queryString(kind, trimSearchValues(values))).toEqual({ message: 'Please enter valid inputs !' })
})

test.each([
  ['Dates', ['7', '2024-03-05', '', 0], 'By dates: 7, From 05-Mar-2024'],
  ['YearMonth', ['2024-03'], 'By yearmonth: Mar-2024'],
  ['Flat', ['A-1'], 'By flat: A-1 - Asha'],
  ['All', [], 'By all'],
])('a print describes the search by %s with %j', (kind, values, words) => {
  const inputs = createSearchInputs(kind, [{ name: 'Asha', flat_no: 'A-1' }])
  expect(describeSearch([{ kind, label: `By ${kind.toLowerCase()}`, inputs }], { kind, values })).toBe(words)
})

test.each([
  ['asha', 'A-1'],
  ['a-1', 'A-1'],
  ['A-1', undefined],
  ['a', undefined],
  ['Uma', undefined],
])('the typed text %s finds the unit %s', (typed, unit) => {
  const users = [
    { name: 'Asha', flat_no: 'A-1' },
    { name: 'Ravi', flat_no: 'B-2' },
  ]
  expect(
    findOnlyMatchingUnit({ kind: 'Flat', label: '', inputs: createSearchInputs('Flat', users) }, [typed])?.value,
  ).toBe(unit)
})

test('a search starts with its initial values, and the header panel sends its values by name', () => {
  expect(getInitialValues({ kind: 'Dates', label: '', inputs: createSearchInputs('Dates') })).toEqual([
    '',
    today(),
    today(),
    0,
  ])
  expect(createFirstPageSearch(createNamedPeriodInputs(), ['2024-03-05'])).toEqual({ PageNo: 1, From: '2024-03-05' })
})
