import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { answerDialog, demo, getShownMessages } from '@/common/testing/harness'
import { closeTopmostView } from '@/common/ui/dialogs/backStack'
import { openScreen } from '@/admin/testing/openScreen'
import { FeedbackController } from './FeedbackController'

const SEND = 'POST main/sendFeedback'

test('feedback needs a subject and a text, which stay in the form until the service accepts them', async () => {
  const screen = await openScreen(FeedbackController, { as: 'resident' })
  screen.msgObj.subject = 'Bills'
  await screen.sendFeedback()
  expect([getShownMessages(), demo.getRequests(SEND)]).toEqual([['warning: Empty Feedback cannot be Submited'], []])

  screen.msgObj.body = 'Easy to read.'
  const accept = demo.setReply(SEND, refusal('Not now'))
  await screen.sendFeedback()
  accept()
  await screen.sendFeedback()
  expect(demo.getRequests(SEND)[1]!.body).toEqual({ emailSubject: 'Bills', emailBody: 'Easy to read.' })
  expect(screen.msgObj).toEqual({ subject: '', body: '' })
})

test('going back asks before it discards an unfinished message', async () => {
  const screen = await openScreen(FeedbackController)
  expect(closeTopmostView()).toBe(false)
  screen.msgObj.subject = 'Bills'
  closeTopmostView()
  await answerDialog()
  expect(screen.msgObj.subject).toBe('Bills')
  closeTopmostView()
  await answerDialog({})
  expect([screen.msgObj.subject, closeTopmostView()]).toEqual(['', false])
})
