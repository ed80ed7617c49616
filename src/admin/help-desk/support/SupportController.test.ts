import { refusal, success } from '@demo/core/route'
import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { answerDialog, demo, startController, getShownMessages } from '@/common/testing/harness'
import { SupportController } from './SupportController'
import { TicketCommentsController } from './TicketCommentsController'

test('a new ticket contains the name of its author and is listed, and the message contains its short number', async () => {
  const support = await openScreen(SupportController)
  void support.openNewTicketDialog()
  await answerDialog({ complaint_type: 1, sub_category: 10, description: 'No logo' })
  expect(getShownMessages()).toEqual(['success: Ticket No.4104'])
  expect(support.tickets.rows[0]?.description).toBe('No logo(Meera Nair-Estate Manager)')
})

test('the ticket stays open if the service refuses to close it', async () => {
  const support = await openScreen(SupportController)
  demo.setReply('PUT main/support/updateComplaint', refusal('Not yet'))
  void support.closeComplaint(support.tickets.rows[0]!)
  await answerDialog({ otp: '1', force: true })
  expect(demo.requests.at(-1)?.body).toMatchObject({ status: 'Closed', force_update: true })
  expect(demo.requests.at(-1)?.body).not.toHaveProperty('otp')
  expect(support.tickets.rows[0]?.status).toBe('Open')
})

test('refused contact details are not reported as saved', async () => {
  const support = await openScreen(SupportController)
  demo.setReply('POST main/support/updateUser/:society', refusal('Bad number'))
  void support.updateCmsUser({})
  await answerDialog({ mobile: '1', email: '' })
  expect(getShownMessages()).toEqual(['error: Bad number'])
})

test('a society without contact details gets an empty form for them', async () => {
  demo.setReply('GET main/support/getUserProfileData', success(null))
  const support = await openScreen(SupportController)
  expect(support.cmsUser.value).toEqual({})
})

test("a comment can't have an image above 4 MB, and keeps its text and image if it is refused", async () => {
  await openScreen(SupportController)
  const comments = await startController(new TicketCommentsController(3))
  const createPicture = (size: number) => new File([new Uint8Array(size)], 'tap.1.png', { type: 'image/png' })
  comments.setImageIfValid(createPicture(4_000_001))
  expect(comments.imageComment).toBeUndefined()

  demo.setReply('POST main/support/addComment', refusal('No'))
  comments.setImageIfValid(createPicture(8))
  comments.remarks = 'Any news?'
  await comments.addComment()
  expect(demo.requests.at(-1)?.body).toMatchObject({ comp_id: '3', remarks: 'Any news?', file_ext: 'png' })
  expect(getShownMessages()).toContain('error: Comment not added, Please try again!')
  expect([comments.remarks, comments.imageComment?.size]).toEqual(['Any news?', 8])
})
