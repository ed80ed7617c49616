import { NO_REPLY } from '@demo/createDemoSite'
import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { answerDialog, demo, expectLogged, waitUntilSettled, getShownMessages } from '@/common/testing/harness'
import { closeTopmostView, hasUnsavedChanges } from '@/common/ui/dialogs/backStack'
import { isOpenOn } from './surveyRecord'
import { UserSurveyCtrl } from './UserSurveyCtrl'

const SEND_ANSWERS = 'POST survey/api/v1/society/12/sendsurveyresult'
const openSurveyScreen = (path: string) => openScreen(UserSurveyCtrl, { as: 'resident', path: `/resident/${path}` })

test.each([
  ['2025-03-10 23:00:00', null, true],
  ['2025-03-01', '2025-03-10', true],
  ['2025-03-01', '2025-03-09 23:59:00', false],
  ['2025-03-11', null, false],
  [null, '2025-03-20', false],
])('a survey from %s to %s is open on the 10th: %s', (start_date, close_date, isOpen) => {
  expect(isOpenOn({ id: 1, name: '', launch_id: 1, start_date, close_date }, '2025-03-10')).toBe(isOpen)
})

test('closed surveys and surveys with an inactive launch are not listed', async () => {
  const { launchedSurvey } = await openSurveyScreen('launched-survey')
  expect(launchedSurvey.value!.map(({ id }) => id)).toEqual([1, 2])
})

test('answers are sent only once, sorted by question, and are then shown instead of the questions', async () => {
  const screen = await openSurveyScreen('survey/1/Housekeeping')
  screen.answers = { 3: '', 2: 0, 1: 'Good' }
  await Promise.all([screen.sendSurvey(), screen.sendSurvey()])
  expect(demo.getRequests(SEND_ANSWERS).map(({ body }) => body.arr)).toMatchObject([
    [
      {
        question_id: '1',
        answer: 'Good',
        survey_id: '1',
        unit_no: 4,
        society_id: 12,
        email: 'resident@demo.example',
      },
      { question_id: '2', answer: 0 },
    ],
  ])
  expect(screen.shell.navigation.actualLocation).toBe('/resident/launched-survey')
  expect((await screen.survey.load())!.surveyResult.map(({ answer }) => answer)).toEqual(['Good', 'No'])
})

test('if the person has opened another screen before the answers are stored, that screen stays open', async () => {
  const screen = await openSurveyScreen('survey/1')
  screen.answers = { 1: 'Good' }
  const releaseReply = demo.holdReplies(SEND_ANSWERS)
  const sending = screen.sendSurvey()
  const { navigation } = screen.shell
  await navigation.route('/resident/complaint')
  releaseReply()
  await sending
  expect(navigation.actualLocation).toBe('/resident/complaint')
})

test('refused answers stay in the form, and the app asks before the person leaves it', async () => {
  demo.setReply(SEND_ANSWERS, { success: false, message: 'Closed' })
  const screen = await openSurveyScreen('survey/1')
  screen.answers = { 1: 'Good' }
  await screen.sendSurvey()
  expect([getShownMessages(), screen.answers, hasUnsavedChanges()]).toEqual([['error: Closed'], { 1: 'Good' }, true])
  closeTopmostView()
  await answerDialog({})
  expect([screen.shell.navigation.actualLocation, hasUnsavedChanges()]).toEqual(['/resident/launched-survey', false])
})

test('if the answers were stored but the reply was lost, they are shown instead of the questions', async () => {
  expectLogged(/unreachable/)
  demo.setReply(SEND_ANSWERS, async (_, processRequest) => {
    await processRequest()
    return NO_REPLY
  })
  const screen = await openSurveyScreen('survey/1')
  screen.answers = { 1: 'Good' }
  await screen.sendSurvey()
  await waitUntilSettled()
  expect([screen.survey.value!.surveyResult.length, hasUnsavedChanges()]).toEqual([1, false])
})
