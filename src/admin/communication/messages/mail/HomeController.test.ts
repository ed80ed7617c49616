import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { formatServerTime } from '@/common/format/dates'
import { answerDialog, demo, waitUntilSettled, getShownMessages } from '@/common/testing/harness'
import { HomeController } from './HomeController'

const SEND_MESSAGE = 'POST main/sendUserMessage'

async function openMessage(index: number) {
  const mailbox = await openScreen(HomeController, { path: '/message' })
  const mail = mailbox.mailPages.rows.at(index)!
  mailbox.setSelectedMail(mail)
  return { mailbox, mail }
}

test('a reply is sent only to the sender, quotes the message, and is kept after a refusal', async () => {
  const { mailbox, mail } = await openMessage(0)
  mailbox.composer.reply.userId = [150]
  mailbox.composeForwardAndReply('Reply')
  const restoreService = demo.setReply(SEND_MESSAGE, refusal('Not now.'))
  await mailbox.sendReply()
  expect([getShownMessages(), mailbox.page.view]).toEqual([['error: Not now.'], 'compose'])
  restoreService()
  await mailbox.sendReply()
  const { body } = demo.getRequests(SEND_MESSAGE).at(-1)!
  expect(body).toMatchObject({ userId: [mail.id], subject: `RE : ${mail.subject}` })
  expect(body.body).toContain(`@ ${formatServerTime(mail.updated_at)} :\n${'-'.repeat(69)}\n${mail.message}`)
  expect(mailbox.page.view).toBe('readmsg')
})

test('when a message has been sent, the next one that the person is writing stays open', async () => {
  const { mailbox } = await openMessage(0)
  const writeMessage = (body: string) => {
    mailbox.composeForwardAndReply('Compose')
    Object.assign(mailbox.composer.reply, { userId: [150], subject: 'Keys', body })
  }
  writeMessage('They are here.')
  const releaseReply = demo.holdReplies(SEND_MESSAGE)
  const sending = mailbox.sendReply()
  writeMessage('Please come before six.')
  releaseReply()
  await sending
  expect([mailbox.page.view, mailbox.composer.reply.body]).toEqual(['compose', 'Please come before six.'])
  await mailbox.sendReply()
  expect([mailbox.page.view, demo.getRequests(SEND_MESSAGE).length]).toEqual(['readmsg', 2])
})

test('a short answer is kept when its form is closed, but not when the message is opened again', async () => {
  const { mailbox, mail } = await openMessage(0)
  mailbox.toggleReplyForm()
  mailbox.composer.reply.body = 'Yes'
  mailbox.toggleReplyForm()
  mailbox.toggleReplyForm()
  expect(mailbox.composer.reply).toMatchObject({ userId: [mail.id], body: 'Yes' })
  mailbox.setSelectedMail(mail)
  mailbox.toggleReplyForm()
  expect(mailbox.composer.reply.body).toBe('')
})

test('a forwarded message needs a recipient, which can be a group', async () => {
  const { mailbox, mail } = await openMessage(0)
  mailbox.composeForwardAndReply('Forward')
  await mailbox.sendReply()
  expect([getShownMessages(), demo.getRequests(SEND_MESSAGE)]).toEqual([['warning: Please Select Inputs !'], []])
  Object.assign(mailbox.composer.reply, { messageBy: 'Group', groupId: 2 })
  await mailbox.sendReply()
  expect(demo.getRequests('POST main/sendGroupMessage')[0]!.body).toMatchObject({
    groupId: 2,
    subject: `FW : ${mail.subject}`,
  })
})

test('after a message was deleted, the next one is opened, but not after a refusal', async () => {
  const { mailbox, mail } = await openMessage(0)
  const nextMail = mailbox.mailPages.rows[1]!
  const mend = demo.setReply('DELETE main/removeMessage/:id', refusal('Not now.'))
  void mailbox.remove(mail)
  await answerDialog({})
  await mailbox.moveMessage(-1)
  expect(mailbox.selectedMail).toBe(mail)
  mend()
  void mailbox.remove(mail)
  await answerDialog({})
  expect([mailbox.selectedMail?.msg_id, mailbox.mailPages.count]).toEqual([nextMail.msg_id, 11])
})

test('after all messages of the last page were deleted, the page before is shown', async () => {
  const { mailbox } = await openMessage(0)
  await mailbox.mailPages.goToPage(2)
  mailbox.mailTable.picked = [...mailbox.mailPages.rows]
  void mailbox.removeSelected()
  await answerDialog({})
  await waitUntilSettled(mailbox)
  expect([mailbox.mailPages.page, mailbox.mailPages.count]).toEqual([1, 10])
})

test('a folder with the count 0 is empty, even if the reply contains messages', async () => {
  demo.setReply('GET main/inboxMessage/:page', { count: 0, data: [{ msg_id: 1 }] })
  const { mailPages } = await openScreen(HomeController, { path: '/resident/message', as: 'resident' })
  expect([mailPages.rows, mailPages.failed]).toEqual([[], false])
})
