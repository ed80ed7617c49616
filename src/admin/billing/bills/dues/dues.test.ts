import { describe, expect, test } from 'vitest'
import { NO_REPLY } from '@demo/createDemoSite'
import { refusal, success } from '@demo/core/route'
import { openScreen } from '@/admin/testing/openScreen'
import { getCurrYM } from '@/common/format/billingMonths'
import { withQuery } from '@/common/http/address'
import {
  answerDialog,
  demo,
  expectLogged,
  waitUntilSettled,
  getTopmostDialogProps,
  startController,
  getShownMessages,
} from '@/common/testing/harness'
import { createForm, type Fields } from '@/common/ui/inputs/fields'
import { AutoDebitController } from '../account/AutoDebitController'
import { AdminBillController } from '../AdminBillController'
import { AutoRemindersController } from '../reminders/AutoRemindersController'
import { BillMessagesController } from './BillMessagesController'
import { createDueQuery } from './dueRecord'
import { DuesController } from './DuesController'

const openBills = () => openScreen(AdminBillController, { path: '/bill' })

test.each([
  [
    { units: {}, due_amount: 0, till_date: '2024-03-05', bill_type: 3, less: true },
    '?due_amount=0.0&till_date=2024-03-05%2023%3A59%3A59&bill_type=3&less=1',
  ],
  [{ units: { cluster: 'T', tower: 'T1' } }, '?units=T1&due_amount=0'],
])('the search form %j creates the right query', (form, query) => {
  expect(withQuery('', createDueQuery(form))).toBe(query)
})

test('a reminder is sent once to each unit that is ticked and visible, and only if there is one', async () => {
  await openBills()
  const due = (user_id: number, bill_type: number, due_amount: string) => ({
    flat_no: `A-${user_id}`,
    user_id,
    bill_type,
    due_amount,
  })
  demo.setReply('GET main/paymentdue', [due(1, 4, '500'), due(1, 5, '200'), due(2, 5, '100'), due(3, 5, '900')])
  const dues = await startController(new DuesController())
  dues.billsDue.table.picked = dues.billsDue.table.picked.slice(0, 3)
  dues.minimumDue = 200
  void dues.sendReminder(false)
  await answerDialog({})
  dues.checkAllPaymentReminder(false)
  await dues.sendReminder(false)
  expect(demo.getBodies('POST main/paymentdueemail')).toEqual([
    { user_ids: [1], bill_type: 4, preview: false, print: true, custom_email: 1 },
  ])
  expect(getShownMessages()).toEqual(['success: Reminders sent: 1.', 'warning: No user selected.'])
})

test('bill messages need a cluster, and after a warning are sent only if the person confirms it', async () => {
  const screen = await openBills()
  const { billingForm } = screen
  await billingForm.getBillingCycle()
  billingForm.choosePlan(1)
  billingForm.setBC(billingForm.cycles.at(-1))
  const messages = screen.getOrCreateController(BillMessagesController)
  await messages.sendBillsMessage('sms', 'send')
  expect(getShownMessages()).toEqual(['warning: Need to select a Cluster'])

  billingForm.units = { tower: 'B' }
  void messages.sendBillsMessage('sms', 'send')
  await answerDialog({})
  const body = { user_id: null, tower: 'B', cluster: null, type: 'sms', preview: 0, billing_month: getCurrYM('') }
  expect(demo.getBodies('POST main/sendbillmessage')).toMatchObject(
    [0, 1].map((force_tower) => ({ ...body, force_tower })),
  )
})

test("the chosen month is debited only once, and not if the service doesn't say whether it was debited", async () => {
  void (await openBills()).getOrCreateController(AutoDebitController).openAutoDebitDialog()
  await waitUntilSettled()
  const save = getTopmostDialogProps()!.onSave as (answers: object) => Promise<boolean>
  const answerAgain = demo.setReply('POST main/checkAutoDebitAction/:society', NO_REPLY)
  expectLogged(/unreachable/)
  expect(await save({ month: '2024-03' })).toBe(false)
  answerAgain()
  expect([await save({ month: '2024-03' }), await save({ month: '2024-03' })]).toEqual([true, false])
  expect(demo.getBodies('POST main/autoDebitAction/:society')).toEqual([{ billing_month: '202403' }])
})

describe('an automatic reminder', () => {
  const SAVE = 'main/autoduereminer/:society'
  const openReminders = async () => (await openBills()) && startController(new AutoRemindersController())

  test('before the due date has negative days, when it is added and when it is changed', async () => {
    const reminders = await openReminders()
    for (const rule of [undefined, reminders.autoReminders.rows[0]]) {
      void reminders.openRuleForm(rule)
      await answerDialog({ name: 'Early', days: 3, beforAfter: 'before' })
    }
    const usual = { days: -3, time: '09:00', threshold_amount: 1 }
    expect(demo.getBodies(`POST ${SAVE}`)).toMatchObject([
      { ...usual, type: 'AUTO_REMINDER_DUE', field: 'AUTO_REMINDER_BILL_DUE_DATE' },
    ])
    expect(demo.getBodies(`PUT ${SAVE}`)).toMatchObject([{ ...usual, id: 1 }])
  })

  test("keeps a colleague's new minimum due when the person changes or deactivates the rule", async () => {
    const reminders = await openReminders()
    const [rule] = reminders.autoReminders.rows
    demo.setReply('GET main/allautoduereminders/:society', success([{ ...rule, threshold_amount: 900 }]))
    void reminders.openRuleForm(rule)
    await waitUntilSettled()
    await answerDialog({ ...createForm(getTopmostDialogProps()!.fields as Fields), time: '10:00' })
    await reminders.updateAutoReminderStatus(rule!, 0)
    expect(demo.getBodies(`PUT ${SAVE}`)).toMatchObject([
      { threshold_amount: 900, time: '10:00' },
      { threshold_amount: 900, status: 0 },
    ])
  })

  test('stays active if the service refuses to deactivate it', async () => {
    const reminders = await openReminders()
    const rule = reminders.autoReminders.rows[0]!
    demo.setReply(`PUT ${SAVE}`, refusal(''))
    await reminders.updateAutoReminderStatus(rule, 0)
    expect([rule.status, getShownMessages()]).toEqual(['1', ['error: error']])
  })
})
