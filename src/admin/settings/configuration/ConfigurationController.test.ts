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
const getSavedBody = () => demo.getRequests(SAVE).at(-1)?.body

async function openConfiguration(stored: object = {}, opening?: OpenOptions) {
  Object.assign(demo.site.society.configuration, stored)
  return (await openScreen(SettingController, opening)).configuration
}

test('a save changes only the edited entries, and updates the configuration that other screens use', async () => {
  const untouched = { multi_meter: '3', custom: { payment: ['NEFT'] }, bill: '{"bal_thr', note: '' }
  const configuration = await openConfiguration({ ...untouched, gone: null })
  expect(hasUnsavedChanges()).toBe(false)
  const edits = { reopen_complaint: false, panic_email_arr: '', vms_report_emails_arr: 'a@b.in, c@d.in' }
  configuration.changeForm({ ...configuration.form, ...edits, schd_comp_email_days: -3 })
  expect(hasUnsavedChanges()).toBe(true)
  await configuration.saveSetting()
  await waitUntilSettled()

  expect(getSavedBody()).toMatchObject({ ...untouched, reopen_complaint: 0, schd_comp_email_days: 0, flat_no_len: 0 })
  expect(getSavedBody()).toMatchObject({ panic_email: [], vms_report_emails: ['a@b.in', 'c@d.in'] })
  expect(getSavedBody()!.custom_sms_add_comp).toEqual(['9800000001', '9800000002'])
  expect(Object.keys(getSavedBody()!).filter((key) => ['gone', 'otp_verification'].includes(key))).toEqual([])
  expect([globalCons.societyConfigurations!.reopen_complaint, hasUnsavedChanges()]).toEqual([0, false])
})

test('a save keeps the recipients that a colleague has added to a list', async () => {
  const configuration = await openConfiguration({ panic_email: ['a@b.in', 'c@d.in'] })
  demo.site.society.configuration.panic_email = ['a@b.in', 'c@d.in', 'theirs@b.in']
  configuration.changeForm({ ...configuration.form, panic_email_arr: 'c@d.in, ours@b.in' })
  await configuration.saveSetting()
  expect(getSavedBody()).toMatchObject({ panic_email: ['c@d.in', 'ours@b.in', 'theirs@b.in'] })
})

test('the text of a recipient list does not change if the person edits it during a save', async () => {
  const configuration = await openConfiguration({ panic_phone: ['100'] })
  configuration.changeForm({ ...configuration.form, society_area: 5000 })
  const releaseReply = demo.holdReplies(SAVE)
  const saving = configuration.saveSetting()
  await expect.poll(getSavedBody).toBeDefined()
  configuration.changeForm({ ...configuration.form, panic_phone_arr: '101, 10100' })
  releaseReply()
  await saving
  expect(configuration.form.panic_phone_arr).toBe('101, 10100')
})

test.each([refusal('Try later'), { status: 'warning', message: 'Try later' }])(
  'a save sends nothing if the record was not loaded, or can no longer be read: %j',
  async (reply) => {
    const setRefusal = () => demo.setReply('GET main/getSocietyConfigurations/:id', reply)
    const loaded = await openConfiguration()
    expectLogged(/Try later/)
    setRefusal()
    await loaded.saveSetting()
    expect([getShownMessages(), getSavedBody()]).toEqual([['error: Try later'], undefined])

    const configuration = await openConfiguration()
    await configuration.saveSetting()
    expect([configuration.reason, getSavedBody()]).toEqual(['Try later', undefined])
  },
)

test('the first configuration does not contain the message that no record was found', async () => {
  demo.setReply('GET main/getSocietyConfigurations/:id', refusal('No record found !'))
  const { configuration } = await openScreen(SettingController)
  configuration.changeForm({ ...configuration.form, flat_no_len: 5 })
  await configuration.saveSetting()
  expect(getSavedBody()).toMatchObject({ flat_no_len: 5 })
  expect(getSavedBody()).not.toHaveProperty('message')
})

test.each([
  [{ custom_sms_add_comp_arr: '9800000001,' }, 'complaint', 'Add complaint alert mobile number is not valid'],
  [{ panic_email_arr: 'a@b.in,a@b' }, 'society', 'Panic email ids not valid'],
  [{ bill_auto_debit: true }, 'billing', 'Select the date of the automatic debit'],
  [{ auto_due_reminder: true }, 'billing', 'Select atleast one date for auto due reminder !'],
  [{ flat_no_len: -1 }, 'society', 'Provide a positive value'],
  [{ bill: { bal_threshold: [{ name: 'Late', actions: [] }] } }, 'threshold', 'Provide Name and Amount for threshold'],
])('the invalid value %o stops the save, and opens the section %s', async (edits, section, warning) => {
  const setting = await openScreen(SettingController)
  const { configuration } = setting
  configuration.changeForm({ ...configuration.form, ...edits })
  await configuration.saveSetting()
  expect([getShownMessages(), getSavedBody()]).toEqual([[expect.stringContaining(warning)], undefined])
  expect(setting.showsetting).toBe(section)
})

test('thresholds keep their actions when an earlier one is removed, and none can be added after an incomplete one', async () => {
  const bal_threshold = ['POWERCUT', 'SMS'].map((action) => ({ name: action, amt: '500', actions: [action] }))
  const configuration = await openConfiguration({
    bill: JSON.stringify({ bal_threshold, bal_threshold_holidays: ['01-26'] }),
  })
  configuration.addTHInput()
  configuration.addTHInput()
  configuration.removeTHInput(2)
  configuration.removeTHInput(0)
  configuration.applyThresholdSwitches({ ...configuration.form.bill, bal_threshold_switch: true })
  await configuration.saveSetting()
  expect(getSavedBody()!.bill).toEqual({
    bal_threshold: [{ name: 'SMS', amt: 500, actions: ['SMS'] }],
    bal_threshold_holidays: ['01-26'],
    bal_threshold_switch: 1,
  })
})

test('the next save keeps a single entry that was edited as JSON, and the other unsaved edits', async () => {
  const configuration = await openConfiguration()
  configuration.changeForm({ ...configuration.form, flat_no_len: 5 })
  configuration.verifyUser()
  void configuration.openEditSetting(1, 'panic_phone', configuration.value!.panic_phone)
  await answerDialog({ data: '["112"' })
  expect(getShownMessages()).toEqual(['error: The value is not valid JSON.'])
  await answerDialog({ data: '["112"]' })
  await configuration.saveSetting()
  expect(getSavedBody()).toMatchObject({
    panic_phone: ['112'],
    panic_email: ['supervisor@demo.example'],
    flat_no_len: 5,
  })
})

test("single entries can't be edited without the right to update settings", async () => {
  const configuration = await openConfiguration({}, { permissions: ['STG.R'] })
  configuration.verifyUser()
  await configuration.openEditSetting(1, 'panic_phone', [])
  expect([configuration.enableEdit, getTopmostDialogProps()?.fields]).toEqual([false, undefined])
})
