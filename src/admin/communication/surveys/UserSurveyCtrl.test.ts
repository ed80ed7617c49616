import { NO_REPLY } from '@demo/createDemoSite'
import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { answerDialog, demo, expectLogged, waitUntilSettled, getShownMessages } from '@/common/testing/harness'
import { closeTopmost, hasUnsavedChanges } from '@/common/ui/dialogs/backStack'
import { isOpenOn } from './surveyRecord'
import { UserSurveyCtrl } from './UserSurveyCtrl'

const SEND = 'POST survey/api/v1/society/12/sendsurveyresult'
const open = (path: string) => openScreen(UserSurveyCtrl, { as: 'resident', path: `/resident/${path}` })

test.each([
  ['2025-03-10 23:00:00', null, true],
  ['2025-03-01', '2025-03-10', true],
  ['2025-03-01', '2025-03-09 23:59:00', false],
  ['2025-03-11', null, false],
  [null, '2025-03-20', false],
])('from %s to %s, open on the 10th: %s', (start_date, close_date, isOpen) => {
  expect(isOpenOn({ id: 1, name: '', launch_id: 1, start_date, close_date }, '2025-03-10')).toBe(isOpen)
})

test('closed surveys and those whose launch is off are not listed', async () => {
  const { launchedSurvey } = await open('launched-survey')
  expect(launchedSurvey.value!.map(({ id }) => id)).toEqual([1, 2])
})

test('answers go once, in the order of the questions, and are then shown in their place', async () => {
  const screen = await open('survey/1/Housekeeping')
  screen.answer = { 3: '', 2: 0, 1: 'Good' }
  await Promise.all([screen.sendSurvey(), screen.sendSurvey()])
  expect(demo.sent(SEND).map(({ body }) => body.arr)).toMatchObject([
    [
      { question_id: '1', answer: 'Good', survey_id: '1', unit_no: 4, society_id: 12, email: 'resident@demo.example' },
      { question_id: '2', answer: 0 },
    ],
  ])
  expect(screen.shell.navigation.actualLocation).toBe('/resident/launched-survey')
  expect((await screen.survey.load())!.surveyResult.map(({ answer }) => answer)).toEqual(['Good', 'No'])
})

test('a late answer leads nobody away from the screen that was opened meanwhile', async () => {
  const screen = await open('survey/1')
  screen.answer = { 1: 'Good' }
  const answer = demo.hold(SEND)
  const sending = screen.sendSurvey()
  const { navigation } = screen.shell
  await navigation.route('/resident/complaint')
  answer()
  await sending
  expect(navigation.actualLocation).toBe('/resident/complaint')
})

test('refused answers stay on the page, which asks before it is left', async () => {
  demo.on(SEND, { success: false, message: 'Closed' })
  const screen = await open('survey/1')
  screen.answer = { 1: 'Good' }
  await screen.sendSurvey()
  expect([getShownMessages(), screen.answer, hasUnsavedChanges()]).toEqual([['error: Closed'], { 1: 'Good' }, true])
  closeTopmost()
  await answerDialog({})
  expect([screen.shell.navigation.actualLocation, hasUnsavedChanges()]).toEqual(['/resident/launched-survey', false])
})

test('answers that were stored, though the reply was lost, take the place of the questions', async () => {
  expectLogged(/unreachable/)
  demo.on(SEND, async (_, usual) => {
    await usual()
    return NO_REPLY
  })
  const screen = await open('survey/1')
  screen.answer = { 1: 'Good' }
  await screen.sendSurvey()
  await waitUntilSettled()
  expect([screen.survey.value!.surveyResult.length, hasUnsavedChanges()]).toEqual([1, false])
})
