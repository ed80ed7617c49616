import { refusal, success } from '@demo/core/route'
import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { answerDialog, demo, waitUntilSettled, getTopmostDialogProps, getShownMessages } from '@/common/testing/harness'
import { contactsOf } from '../contacts'
import type { CampaignForm } from './CampaignComposerController'
import { CampaignsController } from './CampaignsController'
import { getSMSCharCount } from './smsParts'

const SMS = 'POST message/v1/sendsms'
const open = (path = '/sms') => openScreen(CampaignsController, { path })

async function drafted(form: Partial<CampaignForm>, users = [103], path?: string) {
  const screen = await open(path)
  Object.assign(screen.composer.reply, { message: 'No water today.' }, form)
  screen.composer.recipients.chosen.users = users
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
])('SMS parts, case %#', (text, msgCount, msgLength) => {
  expect(getSMSCharCount(text)).toEqual({ msgCount, msgLength })
})

test('owner and tenant have keys of their own, and a bad address counts as none', () => {
  const unit = { id: 7, name: 'Asha', email: 'asha@home', alt_email: 'ravi.k@mail.co.online' }
  expect(contactsOf([unit], 'email', { sentToOwner: true, sentToTenant: true })).toEqual({
    found: { '7_': 'ravi.k@mail.co.online' },
    missing: ['Asha Email Not Found or invalid email found !'],
  })
})

test('a double press sends once, and list and balance follow', async () => {
  const screen = await drafted({ message: 'a'.repeat(960) })
  const before = screen.balance.notifyDetails!.diffTotal!
  await Promise.all([screen.sendCampaign(), screen.sendCampaign()])
  const numbers = { 103: demo.site.users.find(({ id }) => id === 103)!.phone_no }
  expect(demo.bodies(SMS)).toEqual([
    expect.objectContaining({ customer_id: 12, numbers, isset_user_id: true, sentToTenant: false, file_urls: [] }),
  ])
  expect(screen.history.pages.rows[0]!.message).toHaveLength(960)
  expect(screen.balance.notifyDetails!.diffTotal).toBe(before - 6)
})

test('a late answer leaves the next campaign open with its text', async () => {
  const screen = await drafted({})
  const answer = demo.hold(SMS)
  screen.compose()
  Object.assign(screen.composer.reply, { messageBy: 'Others', others: '9876543210', message: 'No water.' })
  const sending = screen.sendCampaign()
  screen.compose()
  screen.composer.reply.message = 'Water is back.'
  answer()
  await sending
  expect([screen.page.view, screen.composer.reply.message]).toEqual(['compose', 'Water is back.'])
})

test('units without a number are put to the person once, and Cancel sends nothing', async () => {
  const screen = await drafted({}, [103, 114])
  expect(screen.composer.reach).toBe(1)
  void screen.sendCampaign()
  void screen.sendCampaign()
  await waitUntilSettled()
  expect(getTopmostDialogProps()!.lines).toHaveLength(2)
  await answerDialog()
  expect([getTopmostDialogProps(), demo.sent(SMS), screen.composer.isSending]).toEqual([undefined, [], false])
})

test('typed numbers go as a list, in place of chosen units', async () => {
  const screen = await drafted({ messageBy: 'Others', others: '9876543210, 8876543210\n9876543210' }, [114])
  await screen.sendCampaign()
  expect(demo.sent(SMS)[0]!.body).toMatchObject({ numbers: ['9876543210', '8876543210'], isset_user_id: false })
})

test.each<[Partial<CampaignForm>, number[], RegExp, string?]>([
  [{ sentToOwner: false }, [103], /owner or Tenant/],
  [{}, [], /unit or Tower or Cluster/],
  [{}, [114], /None of the chosen/],
  [{ messageBy: 'Others', others: '9876543210, 12345' }, [], /mobile number: 12345$/],
  [{ message: 'a'.repeat(961) }, [103], /less than 6/],
  [{}, [103], /Enter Subject/, '/email'],
  [{}, [103], /error: No credit/],
])('a draft that is refused stays, case %#', async (form, users, said, path) => {
  demo.on(SMS, refusal('No credit.'))
  const screen = await drafted(form, users, path)
  await screen.sendCampaign()
  expect(getShownMessages()).toEqual([expect.stringMatching(said)])
  expect(screen.composer.reply.message).not.toBe('')
})

test('attachments are held to 10 MB, and an e-mail waits for the one on its way', async () => {
  const screen = await drafted({ subject: 'Minutes', sentToTenant: false }, [103], '/email')
  const { composer } = screen
  const attach = (name: string) => composer.setFiles(new File([new Uint8Array(4 * 1024 * 1024)], `${name}.pdf`))
  for (const name of ['a', 'b', 'c']) await attach(name)
  expect(getShownMessages()).toEqual([expect.stringContaining('more than 10 MB')])
  composer.removeAttachment(composer.fileUrl[0]!.url)
  await Promise.all([attach('d'), screen.sendCampaign()])
  await screen.sendCampaign()
  expect(demo.sent('POST message/v1/sendemail').map(({ body }) => body.file_urls)).toEqual([
    [expect.stringContaining('b.pdf'), expect.stringContaining('d.pdf')],
  ])
})

test.each([
  ['{"SMS":"500"}', true],
  ['{"SMS":0}', false],
  [null, false],
])('with 500 used and the limits %s, used up is %s', async (max_conf, isUsedUp) => {
  demo.on('GET message/v1/getcustomerconfiguration/:id', success({ max_conf, sms_count: '500' }))
  expect((await open()).balance.isUsedUp).toBe(isUsedUp)
})

test('a single SMS that is refused is told as failed, and keeps its dialog', async () => {
  demo.on('POST main/sendSMSMessage', refusal('No route.'))
  void (await open('/sms-message')).composeSingle()
  await answerDialog({ to: '9876543210', body: 'Your parcel is here.' })
  expect(demo.sent('POST main/sendSMSMessage')[0]!.body).toMatchObject({ to: '9876543210' })
  expect(getShownMessages()).toEqual(['error: Message Delivery Failed !'])
  await answerDialog({ to: '9876543210', body: 'Your parcel is here.' })
  expect(demo.sent('POST main/sendSMSMessage')).toHaveLength(2)
})
