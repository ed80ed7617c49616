import { expect, test, vi } from 'vitest'
import { getPaiseToWords, numberToWord } from './amountInWords'
import { fullmonthyear, getCurrYMDR, getDaysOfMonth, getYM } from './billingMonths'
import { addYearMonth, compareDate, formatTime, getCLONEYM, getYMD, nextMonthEndDate, schedToDay } from './calendarDays'
import { parseJsonList } from './parseJson'
import { arrayToJson, findIndexById, jsonDecodeByAttr } from './lookupMaps'
import { cut, revcut, shortSentence } from './shorten'
import { toCamel, toCapitalize } from './wording'

test.each([
  [0, ''],
  [-45, ' Forty Five'],
  [100, ' One Hundred'],
  [1010, ' One Thousand Ten'],
  [110000, ' One Lakh Ten Thousand'],
  [123456789, ' Twelve Crore Thirty Four Lakh Fifty Six Thousand Seven Hundred Eighty Nine'],
  [1_500_000_000, ' One Hundred Fifty Crore'],
  ['12.00', ' Twelve'],
  [12.5, ' Twelve, and Fifty Paise'],
  [12.05, ' Twelve, and Five Paise'],
  [0.29, ', and Twenty Nine Paise'],
  [12.999999999999998, ' Thirteen'],
  [1.999, ' One, and Ninety Nine Paise'],
  ['none', ''],
])('%s in words', (amount, words) => {
  expect(numberToWord(amount)).toBe(words)
  expect(getPaiseToWords(amount)).toBe(words.split(', and')[1]?.replace(/^/, ' And') ?? '')
})

test.each([
  ['2024-01-31', 1, '2024-02-29'],
  ['2023-01-30', 1, '2023-02-28'],
  ['2023-02-28', 1, '2023-03-31'],
  ['2023-04-30', 1, '2023-05-31'],
  ['2023-12-15', 1, '2024-01-15'],
  ['2024-08-31', 6, '2025-02-28'],
])('the billing cycle of %s, %i months later', (day, months, later) => {
  expect(getCLONEYM(day, null, months)).toBe(later)
})

test('a tenancy ends in the next month if a month is too short, and its start date is not changed', () => {
  const start = new Date(2023, 0, 31)
  expect(getYMD(addYearMonth(start, 0, 1))).toBe('2023-03-03')
  expect(getYMD(start, '')).toBe('20230131')
  expect(getYMD(addYearMonth('2024-02-29', 1, 0))).toBe('2025-03-01')
})

test('months, days and times', () => {
  vi.useFakeTimers({ now: new Date(2024, 1, 29, 23, 30) })
  expect([getYM('2024-03-05'), getYM('2024-03', '')]).toEqual(['2024-03', '202403'])
  expect(getCurrYMDR()).toBe('2024-02-01/2024-02-31')
  expect([fullmonthyear(201707), fullmonthyear(''), getDaysOfMonth('202402')]).toEqual(['Jul-2017', '', 29])
  expect(getYMD(nextMonthEndDate('2024-01-31'))).toBe('2024-02-29')
  expect([formatTime('00:05:00'), formatTime('14:05:00')]).toEqual(['12:05 AM', '02:05 PM'])
  expect([compareDate('2024-01-02', '2024-01-01'), compareDate('never', '2024-01-01')]).toEqual([1, 0])
  expect(['2024-02-28', '2024-02-29', '2024-03-01', '2024-03-02'].map(schedToDay)).toEqual([
    'Was Scheduled Yesterday',
    'Scheduled Today',
    'Scheduled Tomorrow',
    'Scheduled For 02-Mar-2024',
  ])
})

test('texts are shortened and reworded', () => {
  const text = ' The lift,  again stops between floors '
  expect(cut(text, true, 12)).toBe('The lift …')
  expect(cut(text, false, 12, '', '!')).toBe('The lift, ag!')
  expect(cut(text, true, 0, '> ')).toBe('> The lift, again stops between floors')
  expect(revcut(text, true, 12)).toBe(' …floors')
  expect([shortSentence('main gate north'), shortSentence('gate')]).toEqual([' Main Gate ', 'gate'])
  expect([toCapitalize('BILL_AMOUNT'), toCamel('alt_phone_no')]).toEqual(['Bill Amount ', 'altPhoneNo'])
})

test('look-up maps keep names unchanged, and an id can be a number or text', () => {
  const list = [
    { id: 5, name: 'Old', config: '{"a":1}' },
    { id: '5', name: 'The "new" \\ one', config: { a: 2 } },
  ]
  expect(arrayToJson(list)).toEqual({ 5: 'The "new" \\ one' })
  expect(findIndexById(list, 5)).toBe(1)
  expect(jsonDecodeByAttr(list, 'config').map(({ config }) => config)).toEqual([{ a: 1 }, { a: 2 }])
})

test.each([
  [
    ['a', null, 'c'],
    ['a', 'c'],
  ],
  [{ 0: 'a', 2: 'c' }, ['a', 'c']],
  ['{"1":["b"]}', [['b']]],
  [{ BILL: ['a'], PMT: ['b'] }, []],
  ['none', []],
])('the entries of the list %j', (sent, list) => {
  expect(parseJsonList(sent)).toEqual(list)
})
