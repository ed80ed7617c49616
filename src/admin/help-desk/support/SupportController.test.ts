import { refusal, success } from '@demo/core/route'
import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { answerDialog, demo, startController, getShownMessages } from '@/common/testing/harness'
import { SupportController } from './SupportController'
import { TicketCommentsController } from './TicketCommentsController'

test('a ticket is signed, told by its short number and listed', async () => {
  const support = await openScreen(SupportController)
  void support.logTicket()
  await answerDialog({ complaint_type: 1, sub_category: 10, description: 'No logo' })
  expect(getShownMessages()).toEqual(['success: Ticket No.4104'])
  expect(support.tickets.rows[0]?.description).toBe('No logo(Meera Nair-Estate Manager)')
})

test('a refused close leaves the ticket open', async () => {
  const support = await openScreen(SupportController)
  demo.on('PUT main/support/updateComplaint', refusal('Not yet'))
  void support.closeComplaint(support.tickets.rows[0]!)
  await answerDialog({ otp: '1', force: true })
  expect(demo.requests.at(-1)?.body).toMatchObject({ status: 'Closed', force_update: true })
  expect(demo.requests.at(-1)?.body).not.toHaveProperty('otp')
  expect(support.tickets.rows[0]?.status).toBe('Open')
})

test('refused contact details are not reported as saved', async () => {
  const support = await openScreen(SupportController)
  demo.on('POST main/support/updateUser/:society', refusal('Bad number'))
  void support.updateCmsUser({})
  await answerDialog({ mobile: '1', email: '' })
  expect(getShownMessages()).toEqual(['error: Bad number'])
})

test('a site without contact details is offered empty ones to fill in', async () => {
  demo.on('GET main/support/getUserProfileData', success(null))
  const support = await openScreen(SupportController)
  expect(support.cmsUser.value).toEqual({})
})

test('a comment takes no picture above 4 MB, and keeps its text and picture when it is refused', async () => {
  await openScreen(SupportController)
  const thread = await startController(new TicketCommentsController(3))
  const picture = (size: number) => new File([new Uint8Array(size)], 'tap.1.png', { type: 'image/png' })
  thread.pickImage(picture(4_000_001))
  expect(thread.imageComment).toBeUndefined()

  demo.on('POST main/support/addComment', refusal('No'))
  thread.pickImage(picture(8))
  thread.remarks = 'Any news?'
  await thread.addComment()
  expect(demo.requests.at(-1)?.body).toMatchObject({ comp_id: '3', remarks: 'Any news?', file_ext: 'png' })
  expect(getShownMessages()).toContain('error: Comment not added, Please try again!')
  expect([thread.remarks, thread.imageComment?.size]).toEqual(['Any news?', 8])
})
