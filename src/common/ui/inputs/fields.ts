// A form as a table: what `FormFields` draws and `ask` asks.
import { isSameId } from '@/common/format/lookupMaps'

export interface Choice {
  value: string | number
  label: string
}

type Values = Record<string, unknown>

/** What each type of field answers. Typed texts are trimmed, but for a password. A date is "YYYY-MM-DD", a month "YYYY-MM", a time "HH:mm". */
interface AnswerByType<Chosen = Choice['value']> {
  text: string
  lines: string
  password: string
  email: string
  phone: string
  date: string
  month: string
  time: string
  number: number | undefined
  amount: number | undefined
  checkbox: boolean
  file: File | undefined
  /** One of a few. */
  choice: Chosen | undefined
  /** One of many, found by typing. */
  search: Chosen | undefined
  many: Chosen[]
  /** The view brings the input, in the slot of the field's name. */
  own: unknown
}

export interface Field<Form = Values> {
  type: keyof AnswerByType
  label: string
  /** What a new form starts with. */
  value?: string | number | boolean | readonly Choice['value'][]
  hint?: string
  placeholder?: string
  /** The form is not sent while this is empty. A text is said in place of the usual one. */
  needed?: boolean | string
  disabled?: boolean
  /** It only says what the form is about: whoever has chosen nothing else may leave it unasked. */
  notSaved?: boolean
  /** A hidden field keeps its value. */
  shown?: (values: Form) => unknown
  /** Takes a whole row. Lines and checkboxes do unless told otherwise. */
  wide?: boolean
  /** A function gives choices that are still loading, or that depend on other values. */
  choices?: readonly Choice[] | ((values: Form) => readonly Choice[])
  /** Limits of a number, a date or a time. */
  min?: string | number
  max?: string | number
  maxlength?: number
  /** The height of `lines`. */
  rows?: number
  /** The files offered, as in ".xls,.xlsx". */
  accept?: string
}

export type Fields = Record<string, Field>

/** The fields of a known record: its names and the values that `shown` and `choices` get are checked. */
export type FieldsOf<Form> = { [Name in keyof Form]?: Field<Form> }

type ChosenOf<F> = F extends {
  choices: readonly { value: infer V }[] | ((values: never) => readonly { value: infer V }[])
}
  ? V
  : Choice['value']

export type Answers<F extends Fields> = {
  -readonly [Name in keyof F]: AnswerByType<ChosenOf<F[Name]>>[F[Name]['type']]
}

export const isNumeric = ({ type }: Pick<Field, 'type'>) => type === 'number' || type === 'amount'

export const offered = <Form>({ choices = [] }: Field<Form>, values: Form) =>
  typeof choices === 'function' ? choices(values) : choices

export function asNumber(value: unknown): number | undefined {
  const number = String(value ?? '').trim() ? Number(value) : NaN
  return Number.isFinite(number) ? number : undefined
}

function firstValue({ type, value }: Field): unknown {
  if (isNumeric({ type })) return asNumber(value)
  if (type === 'many') return [value ?? []].flat()
  // The services send a no as 0 or "0".
  if (type === 'checkbox') return Boolean(Number(value))
  return ['file', 'choice', 'search', 'own'].includes(type) ? value : (value ?? '')
}

/** The values of a new form. */
export const blankForm = <F extends Fields>(fields: F) =>
  Object.fromEntries(Object.entries(fields).map(([name, field]) => [name, firstValue(field)])) as Answers<F>

/** The values with one changed, less what was chosen in other fields and is no longer offered there. */
export function withValue(fields: Fields, before: Values, name: string, value: unknown): Values {
  const after = { ...before, [name]: value }
  for (const [other, field] of Object.entries(fields)) {
    if (other === name || typeof field.choices !== 'function') continue
    const isIn = (values: Values, held: unknown) =>
      offered(field, values).some((choice) => isSameId(choice.value, held as Choice['value']))
    const isLost = (held: unknown) => isIn(before, held) && !isIn(after, held)
    const held = after[other]
    if (Array.isArray(held)) after[other] = held.filter((one) => !isLost(one))
    else if (isLost(held)) after[other] = undefined
  }
  return after
}
