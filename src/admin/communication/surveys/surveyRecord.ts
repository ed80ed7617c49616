import { getYMD } from '@/common/format/calendarDays'
import { parseJsonObject } from '@/common/format/parseJson'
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
  /** The options, as JSON text. If there are none, the question has the options of its answer type. */
  answer?: unknown
}

export interface StoredAnswer {
  question_id: number | string
  answer?: unknown
}

/** The answers by question id. */
export type Answers = Record<number, Choice['value'] | undefined>

export function isOpenOn({ start_date, close_date }: Survey, day: string): boolean {
  const [start, close] = [start_date, close_date].map((date) => getYMD(date))
  return Boolean(start && start <= day && (!close || close >= day))
}

function toChoice(option: unknown): Choice {
  if (!option || typeof option !== 'object') return { value: option as Choice['value'], label: String(option) }
  const { value, label, name } = option as Partial<Choice> & { name?: string }
  const text = String(label ?? name ?? value ?? Object.values(option)[0])
  return { value: value ?? text, label: text }
}

/** The question's own options, or those of its answer type. If there are none, the person answers with a text. */
export function getAnswerChoices(question: Question, answerTypes: readonly AnswerType[]): Choice[] {
  const storedOptions = question.answer || answerTypes.find(({ id }) => isSameId(id, question.answer_master_id))?.legend
  return Object.values(parseJsonObject(storedOptions) ?? {})
    .filter((option) => option != null && option !== '')
    .map(toChoice)
}

export type AnswerRecord = ReturnType<typeof createAnswerRecords>[number]

/** The service expects the records sorted by question id. `Object.entries` returns number keys in that order. */
export function createAnswerRecords(answers: Answers, survey_id: string, { id, societyId, email }: SessionRecord) {
  const now = new Date().toISOString()
  const commonFields = { survey_id, society_id: societyId, email, unit_no: id, created_at: now, updated_at: now }
  return Object.entries(answers)
    .filter(([, answer]) => answer !== undefined && answer !== '')
    .map(([question_id, answer]) => ({ question_id, answer, ...commonFields }))
}
