import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { answerDialog, demo, told } from '@/common/testing/harness'
import { SupportController } from './SupportController'

test('a ticket is signed, told by its short number and listed', async () => {
  const support = await openScreen(SupportController)
  void support.logTicket()
  await answerDialog({ complaint_type: 1, sub_category: 10, description: 'No logo' })
  expect(told()).toEqual(['success: Ticket No.4104'])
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
  expect(told()).toEqual(['error: Bad number'])
})
