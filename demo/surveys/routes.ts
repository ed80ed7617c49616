import type { Loose, Routes } from '../core/route'
import { day } from '../core/sample'
import { share } from '../core/share'

const BASE = 'survey/api/v1/society/:society'

const surveys = () => [
  { id: 1, name: 'Housekeeping this quarter', launch_id: 11, start_date: day(-5), close_date: day(10) },
  { id: 2, name: 'Clubhouse hours', launch_id: '12', start_date: day(-20), close_date: null },
  { id: 3, name: 'Festival lights', launch_id: 13, start_date: day(-60), close_date: day(-30) },
  { id: 4, name: 'Parking rules', launch_id: 14, start_date: day(-2), close_date: day(20) },
]

const LAUNCHES = [11, 12, 13, 14].map((id) => ({ id, isActive: id !== 14, isVisible: true }))

const ANSWER_TYPES = [
  { id: 1, legend: '["Very good","Good","Fair","Poor"]' },
  { id: 2, legend: '[{"value":1,"label":"Yes"},{"value":0,"label":"No"}]' },
  { id: 3, legend: null },
]

const QUESTIONS = [
  { id: 1, survey_id: 1, question: 'How clean are the lobbies and stairs?', answer_master_id: 1 },
  { id: 2, survey_id: 1, question: 'Is your waste collected every day?', answer_master_id: '2' },
  { id: 3, survey_id: 1, question: 'What should we do better?', answer_master_id: 3, answer: null },
  { id: 4, survey_id: 2, question: 'When do you use the clubhouse?', answer: '["Mornings","Evenings","Weekends"]' },
]

const results = share((): Loose[] => [{ question_id: '4', survey_id: '2', unit_no: 4, answer: 'Evenings' }])

export const surveyRoutes: Routes = {
  [`GET ${BASE}/getsurveys`]: surveys,
  [`GET ${BASE}/surveylaunches`]: ({ query }) => ({
    success: true,
    data: LAUNCHES.filter(({ id }) => id === Number(query.search)),
  }),
  [`GET ${BASE}/answermasters`]: () => ({ success: true, data: ANSWER_TYPES }),
  [`GET ${BASE}/getquestionbysurvey`]: ({ query }) =>
    QUESTIONS.filter(({ survey_id }) => survey_id === Number(query.survey_id)),
  [`GET ${BASE}/getsurveyresultsbyunitno`]: ({ query }, site) =>
    results(site).filter(
      ({ unit_no, survey_id }) => unit_no === Number(query.unit_no) && survey_id === query.survey_id,
    ),
  [`POST ${BASE}/sendsurveyresult`]: ({ body }, site) => {
    results(site).push(...body.arr)
    return { success: true, message: 'Thank you. Your answers have been saved.' }
  },
}
