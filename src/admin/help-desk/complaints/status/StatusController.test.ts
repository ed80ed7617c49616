import { DEMO_OTP } from '@demo/accounts/people'
import { expect, test } from 'vitest'
import { openScreen, type OpenOptions } from '@/admin/testing/openScreen'
import { LANG } from '@/common/language/texts'
import {
  answerDialog,
  demo,
  expectLogged,
  waitUntilSettled,
  getTopmostDialogProps,
  getShownMessages,
} from '@/common/testing/harness'
import { createForm, getChoices, type Fields } from '@/common/ui/inputs/fields'
import { AdminComplaintController } from '../AdminComplaintController'

const UPDATE = 'PUT main/updateComplaint'
const getSentBodies = () => demo.getBodies(UPDATE)

async function open(opening?: OpenOptions) {
  const { statusController, data } = await openScreen(AdminComplaintController, { path: '/complaint', ...opening })
  return { statusController, row: data[0]!, complaintWithOtp: data.find(({ ask_otp }) => ask_otp)! }
}

test('an update sends the complete record without its empty fields, and the row changes only after the service has accepted it', async () => {
  const { statusController, row } = await open()
  const before = { ...row }
  void statusController.editComplaint(row)
  await answerDialog({ stat: 'Open', severity: row.severity, description: row.description })
  expect(getShownMessages()).toEqual(['info: No changes found !!'])

  const edits = { stat: 'Hold', amount: 250.5, remarks: '' }
  const stopRefusing = demo.setReply(UPDATE, { status: 'error', message: 'Locked.' })
  await answerDialog(edits)
  expect(row).toEqual(before)

  stopRefusing()
  await answerDialog(edits)
  const description = `${before.description}Leaking tap`
  expect(getSentBodies()[1]).toMatchObject({
    com_no: row.com_no,
    status: 'Hold',
    stat1: 'Open',
    amount: 250.5,
    description,
  })
  expect(Object.values(getSentBodies()[1]!).every(Boolean)).toBe(true)
  expect(row.status).toBe('Hold')
})

test('a change of the charges keeps the status and the remark that a colleague has saved meanwhile', async () => {
  const { statusController, row } = await open()
  void statusController.editComplaint(row)
  await waitUntilSettled()
  const stored = Object.assign(demo.site.helpDesk.complaints[0]!, { status: 'Closed', remarks: 'Mended.' })
  await answerDialog({ ...createForm(getTopmostDialogProps()!.fields as Fields), amount: 250 })
  expect(getSentBodies()).toMatchObject([{ stat: 'Closed', stat1: 'Closed' }])
  expect(stored).toMatchObject({ status: 'Closed', remarks: 'Mended.', amount: 250 })
})

test("a chosen status doesn't reopen a complaint that a colleague has closed meanwhile, before the person has seen that", async () => {
  demo.site.society.configuration.reopen_complaint = 0
  const { statusController, row } = await open()
  void statusController.editComplaint(row)
  await waitUntilSettled()
  Object.assign(demo.site.helpDesk.complaints[0]!, { status: 'Closed' })
  expectLogged(/in the meantime/)
  await answerDialog({ stat: 'WIP' })
  expect([getSentBodies(), getShownMessages(), row.status]).toEqual([
    [],
    [`error: ${LANG.RECORD_HAS_CHANGED}`],
    'Closed',
  ])
  const { stat } = getTopmostDialogProps()!.fields as Fields
  expect([stat!.initialValue, getChoices(stat!, {}).map(({ value }) => value)]).toEqual(['Closed', ['Closed']])
})

test('a complaint that a colleague has closed stays closed if it is then marked as resolved', async () => {
  const { statusController, row } = await open()
  void statusController.openResolveDialog(row)
  await waitUntilSettled()
  Object.assign(demo.site.helpDesk.complaints[0]!, { status: 'Closed' })
  await answerDialog({ staff_remarks: 'Thank you' })
  expect(getSentBodies()).toMatchObject([{ status: 'Closed', staff_remarks: 'Thank you' }])
})

test("a complaint that a colleague has cancelled meanwhile can't be closed with a code", async () => {
  const { statusController, complaintWithOtp } = await open()
  void statusController.closeWithOtp(complaintWithOtp)
  await waitUntilSettled()
  Object.assign(
    demo.site.helpDesk.complaints.find(({ id }) => id === complaintWithOtp.id)!,
    { status: 'Cancel' },
  )
  expectLogged(/in the meantime/)
  await answerDialog({ otp: DEMO_OTP, force: false })
  expect([getSentBodies(), complaintWithOtp.status, getTopmostDialogProps()]).toEqual([[], 'Cancel', undefined])
})

test.each([
  [{ amount: 0 }, { amount: 0, tax: 0, remarks: 'Wait' }],
  [{ amount: undefined }, { amount: 0, tax: 0 }],
  [{ amount: 500 }, { amount: 500, tax: 90 }],
  [
    { remarks: '', spent_time: undefined, schedule_date: '' },
    { remarks: '', spent_time: null, schedule_date: null },
  ],
  [{ stat: 'Reopen' }, { rating: null, staff_remarks: '', remarks: 'Wait', tax: 45 }],
])('after a change to %j, the request contains %j', async (edits, body) => {
  const stored = { amount: '250.00', tax: '45.00', remarks: 'Wait', spent_time: '2.00', schedule_date: '2030-01-05' }
  const feedback = { rating: 1, staff_remarks: 'Slow' }
  Object.assign(demo.site.helpDesk.complaints[0]!, { ...stored, ...feedback, updated_by: 1 })
  const { statusController, row } = await open()
  void statusController.editComplaint(row)
  await waitUntilSettled()
  await answerDialog({ ...createForm(getTopmostDialogProps()!.fields as Fields), ...edits })
  expect(getSentBodies()).toMatchObject([body])
  expect(row).toMatchObject({ ...body, updated_by: undefined })
})

test('closing a complaint without a new remark needs a confirmation', async () => {
  const { statusController, row } = await open()
  void statusController.editComplaint(row)
  const closing = answerDialog({ stat: 'Closed', remarks: '' })
  await waitUntilSettled(await waitUntilSettled())
  expect(getTopmostDialogProps()?.heading).toBe('WARNING')
  await answerDialog()
  await closing
  expect(getSentBodies()).toEqual([])

  await answerDialog({ stat: 'Closed', remarks: 'Mended.' })
  expect(getSentBodies()).toMatchObject([{ status: 'Closed' }])
})

test('closing a complaint that has a job card needs no confirmation', async () => {
  const { statusController, row } = await open()
  demo.setReply('GET main/getJobCards/:id', { cards: [{ doc_id: 'JC-1' }], tax: 18 })
  void statusController.editComplaint(row)
  await answerDialog({ stat: 'Closed', remarks: '' })
  expect(getSentBodies()).toMatchObject([{ status: 'Closed' }])
})

test('a wrong code leaves the complaint open, and closing without a code sends none', async () => {
  const { statusController, complaintWithOtp } = await open()
  void statusController.closeWithOtp(complaintWithOtp)
  await answerDialog({ otp: '1', force: false })
  expect([complaintWithOtp.status, getShownMessages()]).toEqual(['Open', ['error: The OTP is not right.']])

  await answerDialog({ otp: DEMO_OTP, force: true })
  expect(getSentBodies().map(({ otp, force_update }) => [otp, force_update])).toEqual([
    ['1', undefined],
    [undefined, true],
  ])
  expect(complaintWithOtp.status).toBe('Closed')
})

test.each([[['COM.CRU', 'RESCLS.U']], [['COM.R']]])(
  "with the rights %j, a user can't close complaints",
  async (permissions) => {
    const { statusController, row, complaintWithOtp } = await open({ permissions })
    expect(statusController.canCloseWithOtp(complaintWithOtp)).toBe(false)
    expect(statusController.canUpdate && statusController.comStatus(row).includes('Closed')).toBe(false)
  },
)
