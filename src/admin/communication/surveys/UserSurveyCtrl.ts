import { today } from '@/common/format/dates'
import { isSameId } from '@/common/format/lookupMaps'
import { getReplyMessage, UserFacingError, getRowsOrThrow, meansNoData } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { LoadedRecord } from '@/common/screen/LoadedRecord'
import { isFlagSet } from '@/common/society/records'
import { askBeforeDiscarding } from '@/common/ui/dialogs/backStack'
import { validateForm } from '@/common/ui/inputs/checks'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { SendSurveyService, type SurveyReply } from './SendSurveyService'
import {
  createAnswerRecords,
  isOpenOn,
  getAnswerChoices,
  type Answers,
  type AnswerType,
  type Launch,
  type Question,
  type StoredAnswer,
  type Survey,
} from './surveyRecord'

async function loadRows<Row>(request: Promise<SurveyReply>): Promise<Row[]> {
  const reply = await request
  if (reply?.success === false && !meansNoData(reply)) throw new UserFacingError(getReplyMessage(reply))
  return getRowsOrThrow<Row>(reply)
}

async function hasActiveLaunch({ launch_id }: Survey): Promise<boolean> {
  const launches = await loadRows<Launch>(SendSurveyService.getLaunchedSurvey(launch_id))
  return launches.some(({ id, isActive }) => isSameId(id, launch_id) && isFlagSet(isActive))
}

/**
 * Leaves out surveys whose launch can't be loaded. If none remains, throws the error instead of returning no surveys.
 */
async function loadOpenSurveys(): Promise<Survey[]> {
  const allSurveys = await loadRows<Survey>(SendSurveyService.getSurveys())
  const currentSurveys = allSurveys.filter((survey) => survey.launch_id && isOpenOn(survey, today()))
  const launches = await Promise.allSettled(currentSurveys.map(hasActiveLaunch))
  const openSurveys = currentSurveys.filter((_, at) => launches[at]!.status === 'fulfilled' && launches[at]!.value)
  const failure = launches.find((launch) => launch.status === 'rejected')
  if (failure && !openSurveys.length) throw failure.reason
  return openSurveys
}

/** Lists the surveys that are open today, or shows one of them with its questions or the answers already sent. */
export class UserSurveyCtrl extends AdminScreen {
  readonly launchedSurvey = this.addController(new LoadedRecord(loadOpenSurveys, (surveys) => surveys))
  readonly survey = this.addController(new LoadedRecord(this.getQues, (survey) => survey))
  answers: Answers = {}
  readonly surveyId = String(this.shell.navigation.currentRoute.params.id ?? '')
  readonly surveyName = String(this.shell.navigation.currentRoute.params.name ?? '')

  private get answerRecords() {
    return createAnswerRecords(this.answers, this.surveyId, this.loggedinUser)
  }

  override start(): void {
    const hasUnsentAnswers = () => this.answerRecords.length > 0 && !this.survey.value?.surveyResult.length
    this.onEnd(askBeforeDiscarding(hasUnsentAnswers, this.returnToList))
    this.reloadShownData()
  }

  /** Also called if a save got no reply. If the answers were stored, they are then shown instead of the questions. */
  override reloadShownData(): void {
    void (this.surveyId ? this.survey : this.launchedSurvey).load()
  }

  async sendSurvey(): Promise<void> {
    const { answerRecords } = this
    if (!validateForm([[!answerRecords.length, LANG.ANSWER_A_QUESTION]])) return
    const { navigation } = this.shell
    const { screenKey } = navigation
    const isAccepted = (reply: SurveyReply) => reply?.success === true
    if (
      !(await this.sendWrite('answers', () => SendSurveyService.create(answerRecords), {
        isAccepted,
        place: 'snackbar',
      }))
    )
      return
    // The person may have opened another screen meanwhile.
    if (navigation.screenKey === screenKey) await this.returnToList()
  }

  private async returnToList(): Promise<void> {
    this.answers = {}
    await this.shell.navigation.route('/resident/launched-survey')
  }

  private async getQues() {
    const [results, questionRecords, answerTypes] = await Promise.all([
      loadRows<StoredAnswer>(SendSurveyService.getSurveyResult(this.loggedinUser.id, this.surveyId)),
      loadRows<Question>(SendSurveyService.getQuestions(this.surveyId)),
      loadRows<AnswerType>(SendSurveyService.getMasterAnsTypes()),
    ])
    const questions = questionRecords.map((question) => ({
      ...question,
      options: getAnswerChoices(question, answerTypes),
    }))
    const surveyResult = results.map(({ question_id, answer }) => {
      const question = questions.find(({ id }) => isSameId(id, question_id))
      const chosenOption = question?.options.find(({ value }) => String(value) === String(answer))
      return { question: question?.question, answer: chosenOption?.label ?? String(answer ?? '') }
    })
    return { questions, surveyResult }
  }
}
