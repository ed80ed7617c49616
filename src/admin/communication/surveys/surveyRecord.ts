import { getYMD } from '@/common/format/calendarDays'
import { parseJsonObject } from '@/common/format/decoded'
import { isSameId } from '@/common/format/lookupMaps'
import type { SessionRecord } from '@/common/session/sessionRecord'
import type { Flag } from '@/common/society/records'
import type { Choice } from '@/common/ui/inputs/fields'

export interface Survey {
  id: number
  name: string
  launch_id: number
  start_date?: string | null
  close_date?: string | null
}

export interface Launch {
  id: number
  isActive?: Flag
}

export interface AnswerType {
  id: number
  /** The options, as JSON text. */
  legend?: unknown
}

export interface Question {
  id: number
  question?: string
  answer_master_id?: number | null
  /** Its own options, as JSON text. */
  answer?: unknown
}

export interface Result {
  question_id: number | string
  answer?: unknown
}

/** By question id. */
export type Answers = Record<number, Choice['value'] | undefined>

/** Both its first and its last day count. */
export function isOpenOn({ start_date, close_date }: Survey, day: string): boolean {
  const [start, close] = [start_date, close_date].map((date) => getYMD(date))
  return Boolean(start && start <= day && (!close || close >= day))
}

function optionOf(option: unknown): Choice {
  if (!option || typeof option !== 'object') return { value: option as Choice['value'], label: String(option) }
  const { value, label, name } = option as Partial<Choice> & { name?: string }
  const text = String(label ?? name ?? value ?? Object.values(option)[0])
  return { value: value ?? text, label: text }
}

/** The question's own options, or else those of its answer type. One without any is answered in words. */
export function optionsOf(question: Question, types: readonly AnswerType[]): Choice[] {
  const legend = question.answer || types.find(({ id }) => isSameId(id, question.answer_master_id))?.legend
  return Object.values(parseJsonObject(legend) ?? {})
    .filter((option) => option != null && option !== '')
    .map(optionOf)
}

export type AnswerRecord = ReturnType<typeof answerRecords>[number]

/** The service wants the records in the order of the question ids, which is how `Object.entries` gives number keys. */
export function answerRecords(answers: Answers, survey_id: string, { id, societyId, email }: SessionRecord) {
  const now = new Date().toISOString()
  const common = { survey_id, society_id: societyId, email, unit_no: id, created_at: now, updated_at: now }
  return Object.entries(answers)
    .filter(([, answer]) => answer !== undefined && answer !== '')
    .map(([question_id, answer]) => ({ question_id, answer, ...common }))
}
