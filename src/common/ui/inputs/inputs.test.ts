import { expect, test, vi } from 'vitest'
import { h, render, withDirectives, type Directive } from 'vue'
import { globalCons } from '@/common/society/globalCons'
import { vDebounce, vErrSrc } from './directives'
import { extractSingleNumber } from './numberFields'
import { toChoices, summarizeChoices, toggleValue } from './selection'
import { fireMissingSelectEvents } from './fireMissingSelectEvents'
import {
  getUnitLevelChoices,
  removeMismatchedTowerOrUnit,
  getUnitNumberPrefix,
  getUsersOfChosenUnits,
} from './unitChoice'

function renderWithDirective(
  tag: string,
  props: Record<string, unknown>,
  directive: Directive,
  value?: unknown,
): Element {
  const host = document.body.appendChild(document.createElement('div'))
  render(
    h(() => withDirectives(h(tag, props), [[directive, value]])),
    host,
  )
  return host.firstElementChild!
}

test('a multiple select treats a number and its text as the same value, and names up to two choices', () => {
  const choices = toChoices({ 5: 'A', 6: 'B', 7: 'C' })
  expect(toggleValue(['5', 6], 5)).toEqual([6])
  expect(summarizeChoices(choices, toggleValue([5], 6))).toBe('A, B, ')
  expect(summarizeChoices(choices, [5, 6, 7])).toBe('3 selected!')
})

test('a pasted text is accepted only if it contains a single number, with its sign', () => {
  const accepted = {
    1500: ['Rs. 1,500', 'INR1500', '1500 ₹', '\u200e₹1,500', '"1,500"', '1500 (cash)', 'रु.1,500/-'],
    250: ['Rs.250/-', 'No.250'],
    '.5': ['.5'],
    '-1500.00': ['-₹1,500.00', '₹-1,500.00', '₹ - 1500.00', '-Rs. 1,500.00'],
    '125000.50': ['₹1,25,000.50', '125,000.50 Cr'],
    '1.5e6': ['1.5e6'],
  }
  for (const [number, pastedTexts] of Object.entries(accepted)) {
    expect(pastedTexts.map(extractSingleNumber)).toEqual(pastedTexts.map(() => number))
  }
  const refused = [
    ...['1500\t200', '29-12-2026', '1.500.000', '1500,00', '1500 -', 'A-101', '98450 12345', '-', '– 1500'],
    ...['(1,500.00)', 'Rs. (1,500.00) Dr', '₹.500/-', 'Rs .500', '1.5 lakh', '2.5 L', '5 thousand'],
  ]
  expect(refused.map(extractSingleNumber)).toEqual(refused.map(() => undefined))
})

test('choosing another cluster or tower removes the tower or unit that does not belong to it', () => {
  expect(getUnitNumberPrefix(removeMismatchedTowerOrUnit({ cluster: 'N', tower: 'NA', unit: 'NA-101' }))).toBe('NA-101')
  expect(getUnitNumberPrefix(removeMismatchedTowerOrUnit({ cluster: 'N', tower: 'NB', unit: 'NA-101' }))).toBe('NB')
  expect(getUnitNumberPrefix(removeMismatchedTowerOrUnit({ cluster: 'S', tower: 'NA', unit: 'NA-101' }))).toBe('S')
})

test('a cluster or tower selects all its units, and a unit only itself', () => {
  globalCons.users = ['E1-1', 'E1-10', 'E2-1', 'WE1-1', 'e1-1'].map((flat_no, id) => ({ id, name: '', flat_no }))
  globalCons.tower = { 1: 'WE1', 2: 'E2', 3: 'E1' }
  const choices = [{}, { cluster: 'E' }, { cluster: 'E', tower: 'E1' }, { tower: 'E1', unit: 'e1-1' }]
  expect(choices.map((choice) => getUsersOfChosenUnits(choice).map(({ id }) => id))).toEqual([
    [0, 1, 2, 3, 4],
    [0, 1, 2, 4],
    [0, 1, 4],
    [4],
  ])
  expect(getUnitLevelChoices('tower', { cluster: 'E', tower: 'E2' })).toEqual(toChoices(['E1', 'E2']))
})

test.each([
  [{ tower: 'B' }, ['B-7', 'b-8']],
  [{ tower: 'B1' }, ['B1-7']],
  [{ cluster: 'B' }, ['B-7', 'b-8', 'B1-7']],
  [{ cluster: 'N' }, ['NA-1']],
  // These towers have no separator in their units' numbers.
  [{ tower: '1' }, ['1101', '1101A']],
  [{ tower: '11' }, ['11101']],
  [{ tower: 'P' }, ['P101']],
])('%j selects only %j, although other numbers begin alike', (choice, numbers) => {
  globalCons.tower = Object.fromEntries(['B', 'B1', 'NA', 'NEA', '1', '11', 'P', 'PH'].map((name, id) => [id, name]))
  globalCons.block = { 1: 'B', 2: 'N', 3: 'NE' }
  const allNumbers = ['B-7', 'b-8', 'B1-7', 'NA-1', 'NEA-1', '1101', '1101A', '11101', 'P101', 'PH1']
  globalCons.users = allNumbers.map((flat_no, id) => ({ id, name: '', flat_no }))
  expect(getUsersOfChosenUnits(choice).map(({ flat_no }) => flat_no)).toEqual(numbers)
})

test('a unit stays chosen only if its field still offers it after another tower was chosen', () => {
  globalCons.tower = { 1: 'B', 2: 'B1' }
  const units = ['B1-7', 'B-7', 'b-8'].map((unit) => removeMismatchedTowerOrUnit({ tower: 'B', unit }).unit)
  expect(units).toEqual([undefined, 'B-7', 'b-8'])
})

test('a debounced field fires `change` only after a pause since the last key', () => {
  vi.useFakeTimers()
  const onChange = vi.fn()
  const field = renderWithDirective('input', { onChange }, vDebounce)
  for (let key = 0; key < 3; key++) {
    field.dispatchEvent(new Event('input'))
    vi.advanceTimersByTime(999)
  }
  expect(onChange).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  expect(onChange).toHaveBeenCalledOnce()
})

test('a fallback picture that cannot be loaded either is requested only once', () => {
  const image = renderWithDirective('img', { src: 'gone.png' }, vErrSrc, 'fallback.png')
  const set = vi.spyOn(image, 'setAttribute')
  image.dispatchEvent(new Event('error'))
  image.dispatchEvent(new Event('error'))
  expect(set.mock.calls).toEqual([['src', 'fallback.png']])
})

test('a choice that the browser does not report fires one change event, and an unchanged select fires none', async () => {
  fireMissingSelectEvents()
  const reportedValues: string[] = []
  const renderSelect = (value: string) => {
    const list = document.body.appendChild(document.createElement('select'))
    list.innerHTML = '<option>cheque</option><option>cash</option><option>online</option>'
    list.value = value
    list.addEventListener('change', () => reportedValues.push(list.value))
    return list
  }
  const press = (list: Element, key: string) => list.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
  const [mode, next] = [renderSelect('cheque'), renderSelect('online')]
  press(mode, 'Tab')
  press(next, 'Tab')
  await new Promise((resolve) => setTimeout(resolve))
  expect(reportedValues).toEqual([])

  press(mode, 'c')
  mode.value = 'cash'
  press(mode, 'a')
  await new Promise((resolve) => setTimeout(resolve))
  expect(reportedValues).toEqual(['cash'])
})
