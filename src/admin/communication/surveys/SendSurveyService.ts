import type { Query } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { openWithSession } from '@/common/http/openWithSession'
import { settings } from '@/common/settings'
import type { AnswerRecord } from './surveyRecord'

/** The survey service says `success` where the others have a `status`. */
export interface SurveyReply {
  success?: boolean
  message?: string
}

const address = (path: string) => settings.SURVEY_API_URL + DataService.societyPath(path)
const get = (path: string, query?: Query) => DataService.getMethod<SurveyReply>(address(path), query)

export const SendSurveyService = {
  getSurveys: () => get('getsurveys'),
  getLaunchedSurvey: (id: number) => get('surveylaunches', { search: id, searchField: 'id' }),
  getMasterAnsTypes: () => get('answermasters'),
  getQuestions: (survey_id: string) => get('getquestionbysurvey', { survey_id }),
  /** `unit_no` is the user's id. */
  getSurveyResult: (unit_no: number, survey_id: string) => get('getsurveyresultsbyunitno', { unit_no, survey_id }),
  create: (arr: AnswerRecord[]) => DataService.postMethod<SurveyReply>(address('sendsurveyresult'), { arr }),

  getSummary: (id: number) => get('getsurveysummaryreport', { survey_id_arr: JSON.stringify([id]) }),
  getReport: (survey_id: number) => get('getsurveyreport', { survey_id }),
  openResponses: (survey_id: number) =>
    openWithSession(address('getsurveyresponsedetailreport'), { survey_id, export: 1 }),
}
