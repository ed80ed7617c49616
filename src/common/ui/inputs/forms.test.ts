import { expect, onTestFinished, test } from 'vitest'
import { h, nextTick, ref, render } from 'vue'
import { LANG } from '@/common/language/texts'
import { getShownMessages } from '@/common/testing/harness'
import { validateForm, type Check } from './checks'
import { createForm, type Fields } from './fields'
import FormFields from './FormFields.vue'
import { toChoices } from './selection'

async function renderForm(fields: Fields, record: Record<string, unknown> = {}, tag = 'form') {
  const host = document.body.appendChild(document.createElement(tag))
  const values = ref(record)
  const set = (next: object) => (values.value = { ...next })
  render(
    h(() => h(FormFields, { fields, modelValue: values.value, 'onUpdate:modelValue': set })),
    host,
  )
  onTestFinished(() => render(null, host))
  await nextTick()
  const getInput = (at: number) => host.querySelectorAll<HTMLInputElement>('input, select')[at]!
  async function type(at: number, value: string) {
    getInput(at).value = value
    for (const name of ['input', 'change']) {
      getInput(at).dispatchEvent(new Event(name, { bubbles: true }))
      await nextTick()
    }
  }
  const getErrors = () =>
    [...host.querySelectorAll('.field')].map((field) => field.querySelector('[role=alert]')?.textContent)
  return { host, values, control: getInput, type, marks: getErrors }
}

const TWO_FIELDS: Fields = { name: { type: 'text', label: 'Name' }, rate: { type: 'amount', label: 'Rate' } }
const CHECKS: Check[] = [
  [false, 'Fine', 'name'],
  [true, 'No rate', 'rate'],
  [true, 'No slab', 'slab'],
  [true, 'No name', 'name'],
]

test.each([
  ['first', [undefined, 'No rate'], 1, []],
  ['last', ['No name', undefined], 0, []],
  ['all', ['No name', 'No rate'], 1, ['warning: No slab']],
] as const)(
  'failed checks (shown: %s) show an error at their fields until these are changed',
  async (show, errors, at, warnings) => {
    const form = await renderForm(TWO_FIELDS)
    expect(validateForm(CHECKS, show)).toBe(false)
    await nextTick()
    expect([form.marks(), getShownMessages()]).toEqual([errors, warnings])
    expect(document.activeElement).toBe(form.control(at))
    expect(form.control(at).getAttribute('aria-invalid')).toBe('true')

    await form.type(at, '5')
    expect(form.marks()[at]).toBeUndefined()
    expect(validateForm(CHECKS.slice(0, 1))).toBe(true)
    await nextTick()
    expect(form.marks()).toEqual([undefined, undefined])
  },
)

test('a select with an error accepts the choice that corrects it', async () => {
  const form = await renderForm({
    kind: { type: 'choice', label: 'Kind', choices: () => toChoices(['Add', 'Reduce']) },
  })
  validateForm([[true, 'No kind', 'kind']])
  await nextTick()
  expect(form.marks()).toEqual(['No kind'])
  await form.type(0, 'Reduce')
  expect([form.values.value, form.marks()]).toEqual([{ kind: 'Reduce' }, [undefined]])
})

test('the arrow keys do not change an amount', async () => {
  const { control } = await renderForm(TWO_FIELDS)
  const press = (key: string) => control(1).dispatchEvent(new KeyboardEvent('keydown', { key, cancelable: true }))
  expect(['ArrowUp', 'ArrowDown', 'ArrowLeft'].map(press)).toEqual([false, false, true])
})

test('a failed check does not focus a field that is saved separately from the form', async () => {
  const form = await renderForm(TWO_FIELDS)
  form.control(1).setAttribute('data-saves-itself', '')
  form.control(0).focus()
  expect(validateForm(CHECKS)).toBe(false)
  await nextTick()
  expect([form.marks()[1], document.activeElement]).toEqual(['No rate', form.control(0)])
})

test('the check of a dialog shows no error at a field of the same name in the page behind it', async () => {
  const [page, dialog] = [await renderForm(TWO_FIELDS), await renderForm(TWO_FIELDS, {}, 'dialog')]
  dialog.host.setAttribute('open', '')
  validateForm(CHECKS)
  await nextTick()
  expect([page.marks()[1], dialog.marks()[1]]).toEqual([undefined, 'No rate'])
})

test('a number field never returns a text, and the original record is not modified', async () => {
  const row = { name: '007', rate: '12.50' }
  const form = await renderForm(TWO_FIELDS, row)
  expect(form.values.value).toEqual({ name: '007', rate: 12.5 })
  await form.type(1, '0')
  expect(form.values.value.rate).toBe(0)
  await form.type(1, '')
  expect([form.values.value.rate, row.rate]).toEqual([undefined, '12.50'])
})

test('a hidden field keeps its value, and a value that is no longer among the choices is removed', async () => {
  const choices = ({ tower }: Record<string, unknown>) => toChoices([`${tower}-1`, 'Hall'])
  const form = await renderForm(
    {
      tower: { type: 'text', label: 'Tower' },
      floors: { type: 'number', label: 'Floors', isVisible: ({ tower }) => tower === 'A' },
      unit: { type: 'search', label: 'Unit', choices },
      others: { type: 'many', label: 'Others', choices },
    },
    { tower: 'A', floors: 4, unit: 'A-1', others: ['A-1', 'Hall'] },
  )
  await form.type(0, 'B')
  expect(form.marks()).toHaveLength(3)
  expect(form.values.value).toEqual({ tower: 'B', floors: 4, unit: undefined, others: ['Hall'] })
})

test.each([
  ['2026-0', ['2026-03', 'Please enter a month, for example 2026-12.']],
  ['2026-13', ['2026-03', 'Please enter a month, for example 2026-12.']],
  ['Nov 2026', ['2026-03', 'Please enter a month, for example 2026-12.']],
  ['0002-11', ['2026-03', 'Please enter a month, for example 2026-12.']],
  ['2027-01', ['2026-03', 'Please enter 2026-12 or an earlier month.']],
  ['2026-11', ['2026-11', undefined]],
  ['', ['', undefined]],
])('if "%s" is typed into a month field, only a complete and allowed month is accepted', async (typed, expected) => {
  const fields: Fields = { month: { type: 'month', label: 'Month', max: '2026-12' } }
  const { values, control, marks } = await renderForm(fields, { month: '2026-03' })
  // Like a browser that shows a month as a text field.
  control(0).type = 'text'
  control(0).value = typed
  control(0).dispatchEvent(new Event('input', { bubbles: true }))
  await nextTick()
  expect(values.value.month).toBe(typed === '2026-11' ? typed : '2026-03')

  control(0).dispatchEvent(new Event('blur'))
  await nextTick()
  expect([values.value.month, marks()[0], control(0).value]).toEqual([...expected, typed])
  expect(validateForm([[false, 'No month', 'month']])).toBe(!expected[1])
  expect(validateForm([[false, 'No name', 'name']])).toBe(true)
})

test.each(['0028-03-31', '32028-03-01'])(
  '%s, which a browser produces from a short or long year, is not accepted and stays in the field',
  async (typed) => {
    const { values, control, marks } = await renderForm({ due: { type: 'date', label: 'Due' } }, { due: '2026-03-31' })
    control(0).type = 'text'
    for (const [value, left, mark] of [
      [typed, '2026-03-31', LANG.ENTER_WHOLE_DATE],
      ['2028-03-31', '2028-03-31', undefined],
    ] as const) {
      control(0).value = value
      for (const type of ['input', 'blur']) control(0).dispatchEvent(new Event(type, { bubbles: true }))
      await nextTick()
      expect([values.value.due, control(0).value, marks()[0]]).toEqual([left, value, mark])
      expect(validateForm([[false, 'No day', 'due']])).toBe(!mark)
    }
  },
)

test.each([
  ['0', false],
  ['1', true],
  [true, true],
  [undefined, false],
])('a checkbox with the initial value %o is checked: %s', (value, isTicked) => {
  expect(createForm({ away: { type: 'checkbox', label: 'Away', initialValue: value } })).toEqual({ away: isTicked })
})
