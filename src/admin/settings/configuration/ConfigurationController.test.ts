import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { openScreen, type OpenOptions } from '@/admin/testing/openScreen'
import { globalCons } from '@/common/society/globalCons'
import {
  answerDialog,
  demo,
  expectLogged,
  waitUntilSettled,
  getTopmostDialogProps,
  getShownMessages,
} from '@/common/testing/harness'
import { hasUnsavedChanges } from '@/common/ui/dialogs/backStack'
import { SettingController } from '../SettingController'

const SAVE = 'POST main/setSocietyConfigurations'
const saved = () => demo.getRequests(SAVE).at(-1)?.body

async function opened(stored: object = {}, opening?: OpenOptions) {
  Object.assign(demo.site.society.configuration, stored)
  return (await openScreen(SettingController, opening)).configuration
}

test('a save changes what was edited, leaves the rest as it came, and reaches the other screens', async () => {
  const untouched = { multi_meter: '3', custom: { payment: ['NEFT'] }, bill: '{"bal_thr', note: '' }
  const configuration = await opened({ ...untouched, gone: null })
  expect(hasUnsavedChanges()).toBe(false)
  const edits = { reopen_complaint: false, panic_email_arr: '', vms_report_emails_arr: 'a@b.in, c@d.in' }
  configuration.change({ ...configuration.form, ...edits, schd_comp_email_days: -3 })
  expect(hasUnsavedChanges()).toBe(true)
  await configuration.saveSetting()
  await waitUntilSettled()

  expect(saved()).toMatchObject({ ...untouched, reopen_complaint: 0, schd_comp_email_days: 0, flat_no_len: 0 })
  expect(saved()).toMatchObject({ panic_email: [], vms_report_emails: ['a@b.in', 'c@d.in'] })
  expect(saved()!.custom_sms_add_comp).toEqual(['9800000001', '9800000002'])
  expect(Object.keys(saved()!).filter((key) => ['gone', 'otp_verification'].includes(key))).toEqual([])
  expect([globalCons.societyConfigurations!.reopen_complaint, hasUnsavedChanges()]).toEqual([0, false])
})

test('whoever a colleague has added to a list of recipients stays on it', async () => {
  const configuration = await opened({ panic_email: ['a@b.in', 'c@d.in'] })
  demo.site.society.configuration.panic_email = ['a@b.in', 'c@d.in', 'theirs@b.in']
  configuration.change({ ...configuration.form, panic_email_arr: 'c@d.in, ours@b.in' })
  await configuration.saveSetting()
  expect(saved()).toMatchObject({ panic_email: ['c@d.in', 'ours@b.in', 'theirs@b.in'] })
})

test('a list of recipients that is being typed during a save stays as it is, and the caret with it', async () => {
  const configuration = await opened({ panic_phone: ['100'] })
  configuration.change({ ...configuration.form, society_area: 5000 })
  const answer = demo.holdReplies(SAVE)
  const saving = configuration.saveSetting()
  await expect.poll(saved).toBeDefined()
  configuration.change({ ...configuration.form, panic_phone_arr: '101, 10100' })
  answer()
  await saving
  expect(configuration.form.panic_phone_arr).toBe('101, 10100')
})

test.each([refusal('Try later'), { status: 'warning', message: 'Try later' }])(
  'nothing is saved over a record that did not load, nor over one that can no longer be read: %j',
  async (reply) => {
    const refuse = () => demo.setReply('GET main/getSocietyConfigurations/:id', reply)
    const loaded = await opened()
    expectLogged(/Try later/)
    refuse()
    await loaded.saveSetting()
    expect([getShownMessages(), saved()]).toEqual([['error: Try later'], undefined])

    const configuration = await opened()
    await configuration.saveSetting()
    expect([configuration.reason, saved()]).toEqual(['Try later', undefined])
  },
)

test('the first configuration of a society holds nothing of the words that there is none', async () => {
  demo.setReply('GET main/getSocietyConfigurations/:id', refusal('No record found !'))
  const { configuration } = await openScreen(SettingController)
  configuration.change({ ...configuration.form, flat_no_len: 5 })
  await configuration.saveSetting()
  expect(saved()).toMatchObject({ flat_no_len: 5 })
  expect(saved()).not.toHaveProperty('message')
})

test.each([
  [{ custom_sms_add_comp_arr: '9800000001,' }, 'complaint', 'Add complaint alert mobile number is not valid'],
  [{ panic_email_arr: 'a@b.in,a@b' }, 'society', 'Panic email ids not valid'],
  [{ bill_auto_debit: true }, 'billing', 'Select the date of the automatic debit'],
  [{ auto_due_reminder: true }, 'billing', 'Select atleast one date for auto due reminder !'],
  [{ flat_no_len: -1 }, 'society', 'Provide a positive value'],
  [{ bill: { bal_threshold: [{ name: 'Late', actions: [] }] } }, 'threshold', 'Provide Name and Amount for threshold'],
])('%o stops the save, and opens the section %s', async (edits, section, warning) => {
  const setting = await openScreen(SettingController)
  const { configuration } = setting
  configuration.change({ ...configuration.form, ...edits })
  await configuration.saveSetting()
  expect([getShownMessages(), saved()]).toEqual([[expect.stringContaining(warning)], undefined])
  expect(setting.showsetting).toBe(section)
})

test('thresholds keep their actions when an earlier one goes, and none is added after an unfinished one', async () => {
  const bal_threshold = ['POWERCUT', 'SMS'].map((action) => ({ name: action, amt: '500', actions: [action] }))
  const configuration = await opened({ bill: JSON.stringify({ bal_threshold, bal_threshold_holidays: ['01-26'] }) })
  configuration.addTHInput()
  configuration.addTHInput()
  configuration.removeTHInput(2)
  configuration.removeTHInput(0)
  configuration.switchThresholds({ ...configuration.form.bill, bal_threshold_switch: true })
  await configuration.saveSetting()
  expect(saved()!.bill).toEqual({
    bal_threshold: [{ name: 'SMS', amt: 500, actions: ['SMS'] }],
    bal_threshold_holidays: ['01-26'],
    bal_threshold_switch: 1,
  })
})

test('a single entry that was edited is not undone by the next save, nor are unsaved edits lost', async () => {
  const configuration = await opened()
  configuration.change({ ...configuration.form, flat_no_len: 5 })
  configuration.verifyUser()
  void configuration.openEditSetting(1, 'panic_phone', configuration.value!.panic_phone)
  await answerDialog({ data: '["112"' })
  expect(getShownMessages()).toEqual(['error: The value is not valid JSON.'])
  await answerDialog({ data: '["112"]' })
  await configuration.saveSetting()
  expect(saved()).toMatchObject({ panic_phone: ['112'], panic_email: ['supervisor@demo.example'], flat_no_len: 5 })
})

test('single entries stay closed without the right to update settings', async () => {
  const configuration = await opened({}, { permissions: ['STG.R'] })
  configuration.verifyUser()
  await configuration.openEditSetting(1, 'panic_phone', [])
  expect([configuration.enableEdit, getTopmostDialogProps()?.fields]).toEqual([false, undefined])
})
