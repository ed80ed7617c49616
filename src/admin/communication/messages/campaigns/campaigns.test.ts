import { refusal, success } from '@demo/core/route'
import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { answerDialog, demo, waitUntilSettled, getTopmostDialogProps, getShownMessages } from '@/common/testing/harness'
import { findContacts } from '../contacts'
import type { CampaignForm } from './CampaignComposerController'
import { CampaignsController } from './CampaignsController'
import { getSMSCharCount } from './smsParts'

const SEND_SMS = 'POST message/v1/sendsms'
const openCampaigns = (path = '/sms') => openScreen(CampaignsController, { path })

async function openDraft(draft: Partial<CampaignForm>, users = [103], path?: string) {
  const screen = await openCampaigns(path)
  Object.assign(screen.composer.reply, { message: 'No water today.' }, draft)
  screen.composer.recipients.selection.users = users
  return screen
}

test.each([
  ['', 0, 0],
  ['a'.repeat(160), 1, 0],
  ['a'.repeat(161), 2, 159],
  [`<>;.",(){}[]-_+=!@#$%^&*|\`/?:~'`, 1, 129],
  ['a\\', 1, 63],
  [`${'a'.repeat(64)}\n`, 1, 0],
  ['पानी'.repeat(17), 2, 62],
])('the number of SMS parts and free characters, case %#', (text, msgCount, msgLength) => {
  expect(getSMSCharCount(text)).toEqual({ msgCount, msgLength })
})

test("the tenant's contact has its own key, and an invalid address counts as missing", () => {
  const unit = { id: 7, name: 'Asha', email: 'asha@home', alt_email: 'ravi.k@mail.co.online' }
  expect(findContacts([unit], 'email', { sentToOwner: true, sentToTenant: true })).toEqual({
    contactsByRecipient: { '7_': 'ravi.k@mail.co.online' },
    missingContactTexts: ['Asha Email Not Found or invalid email found !'],
  })
})

test('a double click sends only one campaign, and then the list and the balance are updated', async () => {
  const screen = await openDraft({ message: 'a'.repeat(960) })
  const previousBalance = screen.balance.notifyDetails!.diffTotal!
  await Promise.all([screen.sendCampaign(), screen.sendCampaign()])
  const numbers = { 103: demo.site.users.find(({ id }) => id === 103)!.phone_no }
  expect(demo.getBodies(SEND_SMS)).toEqual([
    expect.objectContaining({ customer_id: 12, numbers, isset_user_id: true, sentToTenant: false, file_urls: [] }),
  ])
  expect(screen.history.campaignPages.rows[0]!.message).toHaveLength(960)
  expect(screen.balance.notifyDetails!.diffTotal).toBe(previousBalance - 6)
})

test('when a campaign has been sent, the next one that the person is writing stays open', async () => {
  const screen = await openDraft({})
  const releaseReply = demo.holdReplies(SEND_SMS)
  screen.openComposer()
  Object.assign(screen.composer.reply, { messageBy: 'Others', others: '9876543210', message: 'No water.' })
  const sending = screen.sendCampaign()
  screen.openComposer()
  screen.composer.reply.message = 'Water is back.'
  releaseReply()
  await sending
  expect([screen.page.view, screen.composer.reply.message]).toEqual(['compose', 'Water is back.'])
})

test('a campaign goes to the number that a colleague has corrected after the page was opened', async () => {
  const screen = await openCampaigns()
  demo.site.users.find(({ id }) => id === 103)!.phone_no = '9811111111'
  await waitUntilSettled(screen.openComposer())
  screen.composer.reply.message = 'No water.'
  screen.composer.recipients.selection.users = [103]
  await screen.sendCampaign()
  expect(demo.getBodies(SEND_SMS)).toMatchObject([{ numbers: { 103: '9811111111' } }])
})

test('the app asks only once about units without a number, and Cancel sends nothing', async () => {
  const screen = await openDraft({}, [103, 114])
  expect(screen.composer.recipientCount).toBe(1)
  void screen.sendCampaign()
  void screen.sendCampaign()
  await waitUntilSettled()
  expect(getTopmostDialogProps()!.lines).toHaveLength(2)
  await answerDialog()
  expect([getTopmostDialogProps(), demo.getRequests(SEND_SMS), screen.composer.isSending]).toEqual([
    undefined,
    [],
    false,
  ])
})

test('typed numbers are sent as a list, and the chosen units are ignored', async () => {
  const screen = await openDraft({ messageBy: 'Others', others: '9876543210, 8876543210\n9876543210' }, [114])
  await screen.sendCampaign()
  expect(demo.getRequests(SEND_SMS)[0]!.body).toMatchObject({
    numbers: ['9876543210', '8876543210'],
    isset_user_id: false,
  })
})

test.each<[Partial<CampaignForm>, number[], RegExp, string?]>([
  [{ sentToOwner: false }, [103], /owner or Tenant/],
  [{}, [], /unit or Tower or Cluster/],
  [{}, [114], /None of the selected/],
  [{ messageBy: 'Others', others: '9876543210, 12345' }, [], /mobile number: 12345$/],
  [{ message: 'a'.repeat(961) }, [103], /less than 6/],
  [{}, [103], /Enter Subject/, '/email'],
  [{}, [103], /error: No credit/],
])('a refused campaign stays in the form, case %#', async (form, users, expectedMessage, path) => {
  demo.setReply(SEND_SMS, refusal('No credit.'))
  const screen = await openDraft(form, users, path)
  await screen.sendCampaign()
  expect(getShownMessages()).toEqual([expect.stringMatching(expectedMessage)])
  expect(screen.composer.reply.message).not.toBe('')
})

test('attachments can have 10 MB in total, and an e-mail is not sent while one is being uploaded', async () => {
  const screen = await openDraft({ subject: 'Minutes', sentToTenant: false }, [103], '/email')
  const { composer } = screen
  const attach = (name: string) => composer.setFiles(new File([new Uint8Array(4 * 1024 * 1024)], `${name}.pdf`))
  for (const name of ['a', 'b', 'c']) await attach(name)
  expect(getShownMessages()).toEqual([expect.stringContaining('more than 10 MB')])
  composer.removeAttachment(composer.fileUrl[0]!.url)
  await Promise.all([attach('d'), screen.sendCampaign()])
  await screen.sendCampaign()
  expect(demo.getRequests('POST message/v1/sendemail').map(({ body }) => body.file_urls)).toEqual([
    [expect.stringContaining('b.pdf'), expect.stringContaining('d.pdf')],
  ])
})

test.each([
  ['{"SMS":"500"}', true],
  ['{"SMS":0}', false],
  [null, false],
])('after 500 SMS, with the limits %s, whether the quota is used up: %s', async (max_conf, isUsedUp) => {
  demo.setReply('GET message/v1/getcustomerconfiguration/:id', success({ max_conf, sms_count: '500' }))
  expect((await openCampaigns()).balance.isUsedUp).toBe(isUsedUp)
})

test('after a refused single SMS, an error is shown and the dialog stays open', async () => {
  demo.setReply('POST main/sendSMSMessage', refusal('No route.'))
  void (await openCampaigns('/sms-message')).openSingleSmsDialog()
  await answerDialog({ to: '9876543210', body: 'Your parcel is here.' })
  expect(demo.getRequests('POST main/sendSMSMessage')[0]!.body).toMatchObject({ to: '9876543210' })
  expect(getShownMessages()).toEqual(['error: Message Delivery Failed !'])
  await answerDialog({ to: '9876543210', body: 'Your parcel is here.' })
  expect(demo.getRequests('POST main/sendSMSMessage')).toHaveLength(2)
})
