import { openDialog } from './openDialog'

export interface Choice {
  value: string | number
  label: string
}

export interface Field {
  type: 'text' | 'lines' | 'number' | 'date' | 'time' | 'checkbox' | 'file' | 'choice'
  label: string
  value?: string | number | boolean
  hint?: string
  needed?: boolean
  disabled?: boolean
  choices?: readonly Choice[]
  /** Limits of a number, a date or a time. */
  min?: string | number
  max?: string | number
  /** The files offered, as in ".xls,.xlsx". */
  accept?: string
}

type Answer<F extends Field> = {
  text: string
  lines: string
  date: string
  time: string
  number: number | undefined
  checkbox: boolean
  file: File | undefined
  choice: NonNullable<F['choices']>[number]['value'] | undefined
}[F['type']]

export type Fields = Record<string, Field>
export type Answers<F extends Fields> = { -readonly [Name in keyof F]: Answer<F[Name]> }

export interface Question<F extends Fields = Fields> {
  heading: string
  lines?: readonly string[]
  fields?: F
  ok?: string
  /** False for a dialog that can only be acknowledged. */
  cancel?: string | false
  /** Small print below the fields. */
  note?: string
  /** Saying yes destroys something. */
  danger?: boolean
  /** Runs on OK. The dialog stays open, with what was typed, until this answers something truthy. */
  save?: (answers: Answers<F>) => unknown
}

/** A confirmation, remarks, a date or a small form. The answers by field; undefined when dismissed. */
export async function ask<const F extends Fields>(question: Question<F>): Promise<Answers<F> | undefined> {
  const stay = Boolean(question.fields)
  const answers = await openDialog(() => import('./AskDialog.vue'), question as Question, { stay })
  return answers as Answers<F> | undefined
}
