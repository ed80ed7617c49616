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
const sent = () => demo.bodies(UPDATE)

async function open(opening?: OpenOptions) {
  const { status, data } = await openScreen(AdminComplaintController, { path: '/complaint', ...opening })
  return { status, row: data[0]!, withOtp: data.find(({ ask_otp }) => ask_otp)! }
}

test('an update sends the whole record without its empty fields; the row changes only once it is accepted', async () => {
  const { status, row } = await open()
  const before = { ...row }
  void status.editComplaint(row)
  await answerDialog({ stat: 'Open', severity: row.severity, description: row.description })
  expect(getShownMessages()).toEqual(['info: No changes found !!'])

  const edits = { stat: 'Hold', amount: 250.5, remarks: '' }
  const mend = demo.on(UPDATE, { status: 'error', message: 'Locked.' })
  await answerDialog(edits)
  expect(row).toEqual(before)

  mend()
  await answerDialog(edits)
  const description = `${before.description}Leaking tap`
  expect(sent()[1]).toMatchObject({ com_no: row.com_no, status: 'Hold', stat1: 'Open', amount: 250.5, description })
  expect(Object.values(sent()[1]!).every(Boolean)).toBe(true)
  expect(row.status).toBe('Hold')
})

test('a change of the charges neither reopens what a colleague has closed since, nor takes back the remark', async () => {
  const { status, row } = await open()
  void status.editComplaint(row)
  await waitUntilSettled()
  const stored = Object.assign(demo.site.helpDesk.complaints[0]!, { status: 'Closed', remarks: 'Mended.' })
  await answerDialog({ ...createForm(getTopmostDialogProps()!.fields as Fields), amount: 250 })
  expect(sent()).toMatchObject([{ stat: 'Closed', stat1: 'Closed' }])
  expect(stored).toMatchObject({ status: 'Closed', remarks: 'Mended.', amount: 250 })
})

test('a status that was chosen before a colleague closed the complaint does not open it again unseen', async () => {
  demo.site.society.configuration.reopen_complaint = 0
  const { status, row } = await open()
  void status.editComplaint(row)
  await waitUntilSettled()
  Object.assign(demo.site.helpDesk.complaints[0]!, { status: 'Closed' })
  expectLogged(/in the meantime/)
  await answerDialog({ stat: 'WIP' })
  expect([sent(), getShownMessages(), row.status]).toEqual([[], [`error: ${LANG.RECORD_HAS_CHANGED}`], 'Closed'])
  const { stat } = getTopmostDialogProps()!.fields as Fields
  expect([stat!.initialValue, getChoices(stat!, {}).map(({ value }) => value)]).toEqual(['Closed', ['Closed']])
})

test('what a colleague has closed stays closed when the resident calls it resolved', async () => {
  const { status, row } = await open()
  void status.resolve(row)
  await waitUntilSettled()
  Object.assign(demo.site.helpDesk.complaints[0]!, { status: 'Closed' })
  await answerDialog({ staff_remarks: 'Thank you' })
  expect(sent()).toMatchObject([{ status: 'Closed', staff_remarks: 'Thank you' }])
})

test('a complaint that a colleague has cancelled is not closed with a code unseen', async () => {
  const { status, withOtp } = await open()
  void status.closeWithOtp(withOtp)
  await waitUntilSettled()
  Object.assign(
    demo.site.helpDesk.complaints.find(({ id }) => id === withOtp.id)!,
    { status: 'Cancel' },
  )
  expectLogged(/in the meantime/)
  await answerDialog({ otp: DEMO_OTP, force: false })
  expect([sent(), withOtp.status, getTopmostDialogProps()]).toEqual([[], 'Cancel', undefined])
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
])('a change to %j sends %j', async (edits, body) => {
  const stored = { amount: '250.00', tax: '45.00', remarks: 'Wait', spent_time: '2.00', schedule_date: '2030-01-05' }
  const judged = { rating: 1, staff_remarks: 'Slow' }
  Object.assign(demo.site.helpDesk.complaints[0]!, { ...stored, ...judged, updated_by: 1 })
  const { status, row } = await open()
  void status.editComplaint(row)
  await waitUntilSettled()
  await answerDialog({ ...createForm(getTopmostDialogProps()!.fields as Fields), ...edits })
  expect(sent()).toMatchObject([body])
  expect(row).toMatchObject({ ...body, updated_by: undefined })
})

test('closing without new remarks asks first', async () => {
  const { status, row } = await open()
  void status.editComplaint(row)
  const closing = answerDialog({ stat: 'Closed', remarks: '' })
  await waitUntilSettled(await waitUntilSettled())
  expect(getTopmostDialogProps()?.heading).toBe('WARNING')
  await answerDialog()
  await closing
  expect(sent()).toEqual([])

  await answerDialog({ stat: 'Closed', remarks: 'Mended.' })
  expect(sent()).toMatchObject([{ status: 'Closed' }])
})

test('a complaint with a job card is closed without the question', async () => {
  const { status, row } = await open()
  demo.on('GET main/getJobCards/:id', { cards: [{ doc_id: 'JC-1' }], tax: 18 })
  void status.editComplaint(row)
  await answerDialog({ stat: 'Closed', remarks: '' })
  expect(sent()).toMatchObject([{ status: 'Closed' }])
})

test('a wrong code leaves the complaint open, and a forced close carries no code', async () => {
  const { status, withOtp } = await open()
  void status.closeWithOtp(withOtp)
  await answerDialog({ otp: '1', force: false })
  expect([withOtp.status, getShownMessages()]).toEqual(['Open', ['error: The OTP is not right.']])

  await answerDialog({ otp: DEMO_OTP, force: true })
  expect(sent().map(({ otp, force_update }) => [otp, force_update])).toEqual([
    ['1', undefined],
    [undefined, true],
  ])
  expect(withOtp.status).toBe('Closed')
})

test.each([[['COM.CRU', 'RESCLS.U']], [['COM.R']]])('with %j there is no way to close', async (permissions) => {
  const { status, row, withOtp } = await open({ permissions })
  expect(status.mayCloseWithOtp(withOtp)).toBe(false)
  expect(status.mayUpdate && status.comStatus(row).includes('Closed')).toBe(false)
})
