/*
 * Serves the surveys of a society, their questions and answers, and the reports drawn from them.
 * Surveys, launches, questions and answer types are fixed samples that refer to each other by id.
 * The answers are a list per site: residents' replies are appended to it, and the reports count
 * its current rows at each call. Ids occur both as numbers and as text, so the handlers convert
 * them before comparing. Some replies are bare lists and others are wrapped with `success` and
 * `data`.
 */
import { findById } from '../core/records'
import { csvReply, type AnyRecord, type Routes, type Site } from '../core/route'
import { dayFromToday, nthInCycle, times } from '../core/sampleHelpers'
import { perSite, lakeviewOnly } from '../core/perSite'

const BASE = 'survey/api/v1/society/:society'

/**
 * One `launch_id` is text and one survey has no closing date, so readers have to accept both
 * forms.
 */
const surveys = lakeviewOnly(() => [
  {
    id: 1,
    name: 'Housekeeping this quarter',
    launch_id: 11,
    start_date: dayFromToday(-5),
    close_date: dayFromToday(10),
  },
  { id: 2, name: 'Clubhouse hours', launch_id: '12', start_date: dayFromToday(-20), close_date: null },
  { id: 3, name: 'Festival lights', launch_id: 13, start_date: dayFromToday(-60), close_date: dayFromToday(-30) },
  { id: 4, name: 'Parking rules', launch_id: 14, start_date: dayFromToday(-2), close_date: dayFromToday(20) },
])

/**
 * Launch 14 is inactive although the dates of its survey include today, so the dates alone do not
 * tell whether a survey runs.
 */
const LAUNCHES = [11, 12, 13, 14].map((id) => ({ id, isActive: id !== 14, isVisible: true }))

/**
 * A legend is JSON text in one of two shapes, plain labels or pairs of value and label. It is null
 * where the answer is free text.
 */
const ANSWER_TYPES = [
  { id: 1, legend: '["Very good","Good","Fair","Poor"]' },
  { id: 2, legend: '[{"value":1,"label":"Yes"},{"value":0,"label":"No"}]' },
  { id: 3, legend: null },
]

/**
 * `answer: null` marks a question for comments, and leaving the field out does not. Question 4
 * carries its own choices instead of an answer type.
 */
const QUESTIONS = [
  { id: 1, survey_id: 1, question: 'How clean are the lobbies and stairs?', answer_master_id: 1 },
  { id: 2, survey_id: 1, question: 'Is your waste collected every day?', answer_master_id: '2' },
  { id: 3, survey_id: 1, question: 'What should we do better?', answer_master_id: 3, answer: null },
  { id: 4, survey_id: 2, question: 'When do you use the clubhouse?', answer: '["Mornings","Evenings","Weekends"]' },
]

/** Creates answers of residents who have no demo account. */
const createAnswers = (question_id: string, count: number, answers: unknown[]) =>
  times(count, (n) => ({ question_id, survey_id: '1', unit_no: 120 + n, answer: nthInCycle(answers, n) }))

/**
 * Units are numbered from 120 for each question, so units 120 to 128 have answered all three
 * questions of survey 1.
 */
const surveyAnswers = perSite((): AnyRecord[] => [
  { question_id: '4', survey_id: '2', unit_no: 4, answer: 'Evenings' },
  ...createAnswers('1', 38, ['Good', 'Very good', 'Good', 'Fair']),
  ...createAnswers('2', 35, [1, 1, 0]),
  ...createAnswers('3', 9, ['Mop the lifts more often.', 'Collect the waste earlier.']),
])

/**
 * The sample rows keep `survey_id` as text, so the wanted id is turned into text as well.
 */
const getSurveyAnswers = (site: Site, survey: unknown) =>
  surveyAnswers(site).filter(({ survey_id }) => survey_id === String(survey))

/**
 * The strict test matters: questions 1 and 2 have an undefined `answer` and must not count as
 * comments.
 */
const isComment = ({ question_id }: AnyRecord) => findById(QUESTIONS, question_id)?.answer === null

export const surveyRoutes: Routes = {
  [`GET ${BASE}/getsurveys`]: (_, site) => surveys(site),
  [`GET ${BASE}/surveylaunches`]: ({ query }) => ({
    success: true,
    data: LAUNCHES.filter(({ id }) => id === Number(query.search)),
  }),
  [`GET ${BASE}/answermasters`]: () => ({ success: true, data: ANSWER_TYPES }),
  [`GET ${BASE}/getquestionbysurvey`]: ({ query }) =>
    QUESTIONS.filter(({ survey_id }) => survey_id === Number(query.survey_id)),
  [`GET ${BASE}/getsurveyresultsbyunitno`]: ({ query }, site) =>
    surveyAnswers(site).filter(
      ({ unit_no, survey_id }) => unit_no === Number(query.unit_no) && survey_id === query.survey_id,
    ),
  [`GET ${BASE}/getsurveysummaryreport`]: ({ query }, site) => {
    // The query holds a JSON list of ids, of which the first is used: `[1]` leads to survey 1.
    const answers = getSurveyAnswers(site, JSON.parse(query.survey_id_arr)[0])
    const comment_count = answers.filter(isComment).length
    // Survey 1 starts with 38 + 35 + 9 = 82 answers. Of these 9 are comments, which leaves an
    // `answer_count` of 73. A survey without answers gives an empty list, not a row of zeros.
    return answers.length ? [{ answer_count: answers.length - comment_count, comment_count }] : []
  },
  [`GET ${BASE}/getsurveyreport`]: ({ query }, site) => ({
    success: true,
    data: QUESTIONS.filter(({ survey_id }) => survey_id === Number(query.survey_id)).map(({ id, question }) => ({
      name: question,
      total_count: String(surveyAnswers(site).filter(({ question_id }) => Number(question_id) === id).length),
    })),
  }),
  [`GET ${BASE}/getsurveyresponsedetailreport`]: ({ query }, site) => csvReply(getSurveyAnswers(site, query.survey_id)),
  [`POST ${BASE}/sendsurveyresult`]: ({ body }, site) => {
    // The rows are stored as sent, so they need a text `survey_id` to be found by
    // `getSurveyAnswers`.
    surveyAnswers(site).push(...body.arr)
    return { success: true, message: 'Thank you. Your answers have been saved.' }
  },
}
