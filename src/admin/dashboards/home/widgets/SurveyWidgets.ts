import { SendSurveyService } from '@/admin/communication/surveys/SendSurveyService'
import { isOpenOn, type Survey } from '@/admin/communication/surveys/surveyRecord'
import { getYMD } from '@/common/format/calendarDays'
import { today } from '@/common/format/dates'
import { parseAmount, type Amount } from '@/common/format/money'
import { getRowsOrThrow } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { createPieChart } from './charts'
import { MARKUP_HELPERS } from './markupHelpers'
import { Widgets } from './Widgets'

type Responses = Record<'answer_count' | 'comment_count', Amount>

const ANSWERS_CHART = 'rurvey_report_chart'

/** The HTML of dashboard components checks for the returned texts, so don't change them. */
function getSurveyStatus(survey: Survey): string {
  const [start, close] = [getYMD(survey.start_date), getYMD(survey.close_date)]
  if (close && close < today()) return 'CLOSED'
  return (close ? start && start < close : isOpenOn(survey, today())) ? 'OPEN' : 'NOT LAUNCH'
}

function createAnswersChart(report: unknown) {
  const questions = getRowsOrThrow<{ name: string; total_count: Amount }>(report)
  const slices = questions.map(({ name, total_count }) => ({ label: name, value: parseAmount(total_count) }))
  return createPieChart({ kind: 'pie', title: LANG.SURVEY_CHART_TITLE, slices })
}

/** How the residents have answered a survey. */
export class SurveyWidgets extends Widgets {
  surveyList?: Survey[]
  /** The chosen survey, as JSON text. */
  surveyItem?: string
  surveyItemShow?: Survey & { status: string; responseData: Responses }
  survey_loading = true

  /**
   * The surveys from which the person can choose. `text` is the survey as JSON, because the HTML of dashboard
   * components can't create JSON.
   */
  get surveyChoices(): { name: string; text: string }[] {
    return (this.surveyList ?? []).map((survey) => ({ name: survey.name, text: JSON.stringify(survey) }))
  }

  async getSurveyList(): Promise<void> {
    const reply = await this.getReplyOrThrow('surveyList', SendSurveyService.getSurveys())
    if (!reply) return
    this.surveyList = getRowsOrThrow(reply.data ?? [])
    this.surveyItem = this.surveyChoices[0]?.text
    await this.getResultBySurveyQuestion(this.surveyItem)
  }

  async getResultBySurveyQuestion(text?: string): Promise<void> {
    const survey = MARKUP_HELPERS.parJson(text) as Survey | undefined
    if (!survey) return
    this.surveyItemShow = {
      ...survey,
      status: getSurveyStatus(survey),
      responseData: { answer_count: 0, comment_count: 0 },
    }
    this.survey_loading = false
    // Removes the previous survey's answers, which would otherwise be shown below the name of this survey.
    this.host.charts.delete(ANSWERS_CHART)

    const shownSurvey = this.surveyItemShow
    await Promise.all([
      this.getReplyOrThrow('surveySummary', SendSurveyService.getSummary(survey.id)).then((reply) => {
        shownSurvey.responseData = getRowsOrThrow<Responses>(reply?.data ?? [])[0] ?? shownSurvey.responseData
      }),
      this.getReplyOrThrow(ANSWERS_CHART, SendSurveyService.getReport(survey.id)).then((reply) => {
        if (reply) this.drawChart(ANSWERS_CHART, createAnswersChart(reply.data ?? []))
      }),
    ])
  }

  exportSurvey({ id }: Survey): void {
    SendSurveyService.openResponses(id)
  }
}
