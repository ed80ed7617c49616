import { today } from '@/common/format/dates'
import { isSameId } from '@/common/format/lookupMaps'
import { getReplyMessage, RefusedError, getRowsOrThrow, meansNoData } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { LoadedRecord } from '@/common/screen/Loaded'
import { isFlagSet } from '@/common/society/records'
import { askBeforeDiscarding } from '@/common/ui/dialogs/backStack'
import { validateForm } from '@/common/ui/inputs/checks'
import { AdminScreen } from '@/admin/shell/Screen'
import { SendSurveyService, type SurveyReply } from './SendSurveyService'
import {
  answerRecords,
  isOpenOn,
  optionsOf,
  type Answers,
  type AnswerType,
  type Launch,
  type Question,
  type Result,
  type Survey,
} from './surveyRecord'

async function rows<Row>(request: Promise<SurveyReply>): Promise<Row[]> {
  const reply = await request
  if (reply?.success === false && !meansNoData(reply)) throw new RefusedError(getReplyMessage(reply))
  return getRowsOrThrow<Row>(reply)
}

async function isLaunched({ launch_id }: Survey): Promise<boolean> {
  const launches = await rows<Launch>(SendSurveyService.getLaunchedSurvey(launch_id))
  return launches.some(({ id, isActive }) => isSameId(id, launch_id) && isFlagSet(isActive))
}

/** A survey whose launch cannot be read is left out, but an empty list is never the result of such a failure. */
async function getOpenSurveys(): Promise<Survey[]> {
  const all = await rows<Survey>(SendSurveyService.getSurveys())
  const current = all.filter((survey) => survey.launch_id && isOpenOn(survey, today()))
  const launches = await Promise.allSettled(current.map(isLaunched))
  const open = current.filter((_, at) => launches[at]!.status === 'fulfilled' && launches[at]!.value)
  const failure = launches.find((launch) => launch.status === 'rejected')
  if (failure && !open.length) throw failure.reason
  return open
}

/** The surveys that are open today, or one of them: its questions, or the resident's answers once they are given. */
export class UserSurveyCtrl extends AdminScreen {
  readonly launchedSurvey = this.addController(new LoadedRecord(getOpenSurveys, (surveys) => surveys))
  readonly survey = this.addController(new LoadedRecord(this.getQues, (survey) => survey))
  answer: Answers = {}
  readonly surveyId = String(this.shell.navigation.currentRoute.params.id ?? '')
  readonly name = String(this.shell.navigation.currentRoute.params.name ?? '')

  private get records() {
    return answerRecords(this.answer, this.surveyId, this.loggedinUser)
  }

  override start(): void {
    const changed = () => this.records.length > 0 && !this.survey.value?.surveyResult.length
    this.onEnd(askBeforeDiscarding(changed, this.showList))
    this.reloadShownData()
  }

  /** Answers that were stored after all take the place of the questions. */
  override reloadShownData(): void {
    void (this.surveyId ? this.survey : this.launchedSurvey).load()
  }

  async sendSurvey(): Promise<void> {
    const { records } = this
    if (!validateForm([[!records.length, LANG.ANSWER_A_QUESTION]])) return
    const { navigation } = this.shell
    const { screenKey } = navigation
    const accepted = (reply: SurveyReply) => reply?.success === true
    if (
      !(await this.sendWrite('answers', () => SendSurveyService.create(records), {
        isAccepted: accepted,
        place: 'snackbar',
      }))
    )
      return
    // By now, the person may have gone on to something else.
    if (navigation.screenKey === screenKey) await this.showList()
  }

  private async showList(): Promise<void> {
    this.answer = {}
    await this.shell.navigation.route('/resident/launched-survey')
  }

  private async getQues() {
    const [results, asked, types] = await Promise.all([
      rows<Result>(SendSurveyService.getSurveyResult(this.loggedinUser.id, this.surveyId)),
      rows<Question>(SendSurveyService.getQuestions(this.surveyId)),
      rows<AnswerType>(SendSurveyService.getMasterAnsTypes()),
    ])
    const questions = asked.map((question) => ({ ...question, options: optionsOf(question, types) }))
    const surveyResult = results.map(({ question_id, answer }) => {
      const question = questions.find(({ id }) => isSameId(id, question_id))
      const chosen = question?.options.find(({ value }) => String(value) === String(answer))
      return { question: question?.question, answer: chosen?.label ?? String(answer ?? '') }
    })
    return { questions, surveyResult }
  }
}
