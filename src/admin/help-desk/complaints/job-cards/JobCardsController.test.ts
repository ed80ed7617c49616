/*
 * Runs the job card screen against the demo site, and tests the form, template and material order
 * helpers directly. The controller tests start from `open`, answer the dialogs as a user would,
 * and then look at the recorded requests, the shown messages and the reloaded cards. Some replace
 * a reply of the demo site first, to simulate a refusal or a lost response.
 */
import { jobCards } from '@demo/complaints/jobCards'
import { refusal } from '@demo/core/route'
import { NO_REPLY } from '@demo/createDemoSite'
import { expect, test, vi } from 'vitest'
import { openShell } from '@/admin/testing/openScreen'
import { addnoofdays, getYMD } from '@/common/format/calendarDays'
import {
  answerDialog,
  demo,
  expectLogged,
  waitUntilSettled,
  startController,
  getShownMessages,
} from '@/common/testing/harness'
import type { JobCard } from './jobCard'
import { toJobCardForm, createUpdateBody } from './jobCardForm'
import { JobCardsController } from './JobCardsController'
import { getSelectedJobCardTemplate, prepareJobCardKeyValues } from './jobCardTemplate'
import { MaterialOrder } from './MaterialOrder'

/**
 * Dates are relative to the current day, because the limits under test move with it.
 */
const inDays = (days: number) => getYMD(addnoofdays(new Date(), days))

/**
 * `getCards` is a function, so that a test reads the cards as they are after a reload and not
 * those of the first load.
 */
async function open() {
  await openShell()
  const complaint = demo.site.helpDesk.complaints.find(({ status, staff_id }) => status === 'WIP' && staff_id)!
  const onChanged = vi.fn()
  const controller = await startController(new JobCardsController(complaint, { onChanged }))
  return { controller, complaint, onChanged, getCards: () => controller.jobCardData.value!.cards }
}

test('a new job card starts today or on one of the six days before, and its complaint is loaded again', async () => {
  const { controller, complaint, onChanged, getCards } = await open()
  void controller.openNewJobCardDialog()
  // The first three dates are refused: none, seven days ago and tomorrow. The dialog stays open
  // each time, and only the fourth answer leads to a request.
  for (const date of ['', inDays(-7), inDays(1), inDays(-6)]) await answerDialog({ date, time: '14:05' })
  expect(demo.requests.map(({ path }) => path).filter((path) => path.includes('generateJobCard'))).toEqual([
    `main/generateJobCard/${complaint.id}/${inDays(-6)}/14:05:00`,
  ])
  expect(getCards()).toHaveLength(2)
  expect(onChanged.mock.calls).toMatchObject([[{ id: complaint.id }]])
})

test('a job card whose response was lost is listed, so that nobody creates a second one', async () => {
  const { controller, getCards } = await open()
  expectLogged(/unreachable/)
  // The usual handler runs first, so the demo site does store the card. Only its reply is dropped.
  demo.setReply('GET main/generateJobCard/:id/:day/:time', async (_, usual) => {
    await usual()
    return NO_REPLY
  })
  void controller.openNewJobCardDialog()
  await answerDialog({ date: inDays(0), time: '14:05' })
  expect(getCards()).toHaveLength(2)
})

test('an update checks the end date and calculates the tax, and the job card stays unchanged if the update is refused', async () => {
  const { controller, getCards } = await open()
  const card = getCards()[0]!
  // Only the end and the charge differ in substance from the stored card. The start date is set
  // too, so that the end dates below can be compared with a known day.
  const edits = { ...toJobCardForm(card), start_d: inDays(-2), end_d: inDays(0), end_t: '16:30', charge: 500 }
  void controller.openEditDialog(card)
  // One answer for each outcome: an end before the start, an end in the future, and a valid form
  // that the service refuses.
  await answerDialog({ ...edits, end_d: inDays(-3) })
  await answerDialog({ ...edits, end_d: inDays(1) })
  demo.setReply('POST main/updateJobCard', refusal('Locked'))
  await answerDialog(edits)

  expect(getShownMessages()).toEqual([
    'warning: End Date should not be less than start date!',
    'warning: Jobcard can not be closed in future date!',
    'error: Locked',
  ])
  // The end time gets ':00' because it was entered without seconds. The tax is 18 percent of 500,
  // which is 90.
  expect(demo.getRequests('POST main/updateJobCard')).toMatchObject([
    { body: { doc_id: card.doc_id, start_t: '10:30:00', end_d: inDays(0), end_t: '16:30:00', charge: 500, tax: 90 } },
  ])
  // The edit works on a separate form object, so the refused charge of 500 never reaches the card
  // on screen.
  expect(card.charge).toBeNull()
})

test('an update keeps the charge that a colleague has entered meanwhile', async () => {
  const { controller, getCards } = await open()
  const card = getCards()[0]!
  void controller.openEditDialog(card)
  await waitUntilSettled()
  // Changes the stored card behind the open dialog, while `card` still holds the old values.
  Object.assign(
    jobCards(demo.site).find(({ doc_id }) => doc_id === card.doc_id)!,
    { charge: 200, tax: 36 },
  )
  // Only the action differs from what the dialog started with. The old charge in the form
  // therefore counts as unchanged, and the colleague's 200 wins with its stored tax of 36.
  await answerDialog({ ...toJobCardForm(card), action_taken: 'Tightened it.' })
  expect(demo.getBodies('POST main/updateJobCard')).toMatchObject([
    { action_taken: 'Tightened it.', charge: 200, tax: 36 },
  ])
})

test('an emptied field is sent as null if it had a stored value, and is otherwise left out', () => {
  const open = { doc_id: 7, start_time: '2026-03-05 14:07:09', charge: 500 }
  const createEmptiedBody = (card: JobCard) =>
    createUpdateBody(card, { ...toJobCardForm(card), end_d: '', end_t: '', charge: undefined }, 18)
  // The card has a stored end and a stored charge, so both must be deleted explicitly.
  expect(createEmptiedBody({ ...open, end_time: '2026-03-06 10:00:00' })).toMatchObject({
    end_d: null,
    end_t: null,
    charge: null,
  })
  // Without a stored end there is nothing to delete, and undefined values drop out of the JSON.
  // The unchanged start keeps its 9 seconds, and a removed charge brings the tax to 0.
  expect(createEmptiedBody(open)).toMatchObject({ start_t: '14:07:09', end_d: undefined, end_t: undefined, tax: 0 })
})

test('the request for the template contains the values of the job card with their paths as names', async () => {
  const { complaint } = await open()
  await getSelectedJobCardTemplate(prepareJobCardKeyValues({ doc_id: 7, start_time: '2026-03-05 14:07:09' }, complaint))
  expect(demo.getRequests('POST message/v1/getselectedtemplate')[0]!.body).toMatchObject({
    type: 'COMPLAINT_JOBCARD_FORMAT',
    data: { 'jobCard.doc_id': 7, 'jobCard.start_time': '05-Mar-2026 14:07', 'jobCard.end_time': '' },
  })
})

test('a material order uses the lots of an item, refuses more than the stock, and splits the tax', () => {
  // The two lots of 2 and 7 make up the stock of 9, so a quantity of 10 exceeds it by one.
  const pipe = { id: 1, sale_rate: '10.10', qty: 9, gst: 18, data: [{ qty: 2 }, { qty: 7 }] }
  const order = new MaterialOrder()
  order.items[0]!.qty = 10
  order.onSelect(pipe, 0)
  expect(order.items[0]!.error).toBe('not enough quantity to sell | Only: 9 Left')

  order.items[0]!.qty = 5
  order.onSelect(pipe, 0)
  order.pushToPurObj()
  // The first lot covers 2 of the 5 and leaves 3, which the lot of 7 can cover without a message.
  // `validateItems` returns true because the row just added is still empty.
  expect([order.items[0], order.validateItems()]).toMatchObject([{ error: '', message: ' 2 from LOT 3,' }, true])
  // 5 × 10.10 is 50.5, and 18 percent of it is 9.09. Without the 'igst' type, half of that tax
  // goes to `cgst`. The empty row adds no amount but counts in `total_item`.
  expect(order.calculateTotal()).toMatchObject({ tot_amt: 50.5, total: 59.59, cgst: 4.545, igst: 0, total_item: 2 })
})
