import type { Query } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { openWithSession } from '@/common/http/openWithSession'
import { settings } from '@/common/settings'
import type { AnswerRecord } from './surveyRecord'

/** The survey service returns `success`, where other services return `status`. */
export interface SurveyReply {
  success?: boolean
  message?: string
}

const getSurveyUrl = (path: string) => settings.SURVEY_API_URL + DataService.societyPath(path)
const requestSurveyData = (path: string, query?: Query) => DataService.getMethod<SurveyReply>(getSurveyUrl(path), query)

export const SendSurveyService = {
  getSurveys: () => requestSurveyData('getsurveys'),
  getLaunchedSurvey: (id: number) => requestSurveyData('surveylaunches', { search: id, searchField: 'id' }),
  getMasterAnsTypes: () => requestSurveyData('answermasters'),
  getQuestions: (survey_id: string) => requestSurveyData('getquestionbysurvey', { survey_id }),
  /** The service expects the user's id as `unit_no`. */
  getSurveyResult: (unit_no: number, survey_id: string) =>
    requestSurveyData('getsurveyresultsbyunitno', { unit_no, survey_id }),
  create: (arr: AnswerRecord[]) => DataService.postMethod<SurveyReply>(getSurveyUrl('sendsurveyresult'), { arr }),

  getSummary: (id: number) => requestSurveyData('getsurveysummaryreport', { survey_id_arr: JSON.stringify([id]) }),
  getReport: (survey_id: number) => requestSurveyData('getsurveyreport', { survey_id }),
  openResponses: (survey_id: number) =>
    openWithSession(getSurveyUrl('getsurveyresponsedetailreport'), { survey_id, export: 1 }),
}
