import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { formatServerTime } from '@/common/format/dates'
import { answerDialog, demo, waitUntilSettled, getShownMessages } from '@/common/testing/harness'
import { HomeController } from './HomeController'

const SEND = 'POST main/sendUserMessage'

async function reading(place: number) {
  const box = await openScreen(HomeController, { path: '/message' })
  const mail = box.pages.rows.at(place)!
  box.setSelectedMail(mail)
  return { box, mail }
}

test('a reply goes to the sender alone with the quoted text, and survives a refusal', async () => {
  const { box, mail } = await reading(0)
  box.composer.reply.userId = [150]
  box.composeForwardAndReply('Reply')
  const mend = demo.on(SEND, refusal('Not now.'))
  await box.sendReply()
  expect([getShownMessages(), box.page.view]).toEqual([['error: Not now.'], 'compose'])
  mend()
  await box.sendReply()
  const { body } = demo.sent(SEND).at(-1)!
  expect(body).toMatchObject({ userId: [mail.id], subject: `RE : ${mail.subject}` })
  expect(body.body).toContain(`@ ${formatServerTime(mail.updated_at)} :\n${'-'.repeat(69)}\n${mail.message}`)
  expect(box.page.view).toBe('readmsg')
})

test('a late answer leaves the next message open with its text, and both are sent', async () => {
  const { box } = await reading(0)
  const write = (body: string) => {
    box.composeForwardAndReply('Compose')
    Object.assign(box.composer.reply, { userId: [150], subject: 'Keys', body })
  }
  write('They are here.')
  const answer = demo.hold(SEND)
  const sending = box.sendReply()
  write('Please come before six.')
  answer()
  await sending
  expect([box.page.view, box.composer.reply.body]).toEqual(['compose', 'Please come before six.'])
  await box.sendReply()
  expect([box.page.view, demo.sent(SEND).length]).toEqual(['readmsg', 2])
})

test('a short answer outlives its form, but not the visit to its message', async () => {
  const { box, mail } = await reading(0)
  box.toggleReplyForm()
  box.composer.reply.body = 'Yes'
  box.toggleReplyForm()
  box.toggleReplyForm()
  expect(box.composer.reply).toMatchObject({ userId: [mail.id], body: 'Yes' })
  box.setSelectedMail(mail)
  box.toggleReplyForm()
  expect(box.composer.reply.body).toBe('')
})

test('a forwarded message needs a recipient, who may be a group', async () => {
  const { box, mail } = await reading(0)
  box.composeForwardAndReply('Forward')
  await box.sendReply()
  expect([getShownMessages(), demo.sent(SEND)]).toEqual([['warning: Please Select Inputs !'], []])
  Object.assign(box.composer.reply, { messageBy: 'Group', groupId: 2 })
  await box.sendReply()
  expect(demo.sent('POST main/sendGroupMessage')[0]!.body).toMatchObject({
    groupId: 2,
    subject: `FW : ${mail.subject}`,
  })
})

test('the next message takes the place of a deleted one, but not after a refusal', async () => {
  const { box, mail } = await reading(0)
  const next = box.pages.rows[1]!
  const mend = demo.on('DELETE main/removeMessage/:id', refusal('Not now.'))
  void box.remove(mail)
  await answerDialog({})
  await box.moveMessage(-1)
  expect(box.selectedMail).toBe(mail)
  mend()
  void box.remove(mail)
  await answerDialog({})
  expect([box.selectedMail?.msg_id, box.pages.count]).toEqual([next.msg_id, 11])
})

test('deleting all of the last page leads to the page before', async () => {
  const { box } = await reading(0)
  await box.pages.goTo(2)
  box.table.picked = [...box.pages.rows]
  void box.removeSelected()
  await answerDialog({})
  await waitUntilSettled(box)
  expect([box.pages.page, box.pages.count]).toEqual([1, 10])
})

test('a folder that counts nothing is empty, whatever it holds', async () => {
  demo.on('GET main/inboxMessage/:page', { count: 0, data: [{ msg_id: 1 }] })
  const { pages } = await openScreen(HomeController, { path: '/resident/message', as: 'resident' })
  expect([pages.rows, pages.failed]).toEqual([[], false])
})
