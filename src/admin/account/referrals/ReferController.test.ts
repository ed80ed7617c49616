/*
 * Runs the referral screen against the demo site, to check what a submitted referral contains, how
 * the filters and reloads interact, when the form is cleared and which templates are requested.
 */
import { success } from '@demo/core/route'
import { expect, test } from 'vitest'
import { demo, waitUntilSettled, getShownMessages } from '@/common/testing/harness'
import { openScreen } from '@/admin/testing/openScreen'
import { ReferController } from './ReferController'

const ADD_REFERRAL = 'POST main/society/:society/my/referral'
/**
 * `city` isn't a required field of the form, so it is expected inside `data`, while the name and
 * phone number stand beside it.
 */
const NEW_REFERRAL = { name: 'Asha Rao', phone_no: '9811111111', city: 'Pune' }

test('required fields are sent in the referral itself, and the filters include it after the list was loaded again', async () => {
  const refer = await openScreen(ReferController)
  const getListedIds = () => refer.referHistoryList.table.rows.map(({ id }) => id)
  refer.changeView('history')
  await waitUntilSettled()
  refer.filterByType('ADMIN')
  expect(getListedIds()).toEqual([1])

  refer.newRefer = NEW_REFERRAL
  await refer.onFormSubmit()
  // The code joins the society's id, 12, and the person's id, 1.
  expect(demo.getRequests(ADD_REFERRAL)[0]!.body).toEqual({
    code: '12_1',
    name: 'Asha Rao',
    phone_no: '9811111111',
    data: { city: 'Pune' },
  })
  expect(refer.newRefer).toEqual({})

  // 'ALL' is the filter that loads the list again. Without this step, the new referral with id 4
  // would be missing from the rows below.
  refer.filterByType('ALL')
  await waitUntilSettled()
  refer.filterByType('ADMIN')
  expect(getListedIds()).toEqual([1, 4])
  refer.filterByType('RESIDENT')
  expect(getListedIds()).toEqual([2, 3])
})

test('a successful reply without data counts as a refusal, and the form keeps its values', async () => {
  // The status is a success but there is no data, so the message must appear as an error.
  demo.setReply(ADD_REFERRAL, success(undefined, 'Referred before'))
  const refer = await openScreen(ReferController)
  refer.newRefer = NEW_REFERRAL
  await refer.onFormSubmit()
  expect([getShownMessages(), refer.newRefer]).toEqual([['error: Referred before'], NEW_REFERRAL])
})

test('the template that all societies share is requested only if the society has none of its own', async () => {
  const refer = await openScreen(ReferController)
  const requestedTemplates = demo
    .getRequests('GET message/v1/gettemplatesbytype')
    .map(({ query }) => `${query.type} ${query.customer_id}`)
  // Both requests for society 12 start together. The commercial template is found there, so only
  // the process template is requested again, with 0 for all societies.
  expect(requestedTemplates).toEqual([
    'REFERRAL_COMMERCIAL_FORMAT 12',
    'REFERRAL_PROCESS_FORMAT 12',
    'REFERRAL_PROCESS_FORMAT 0',
  ])
  expect([refer.referralTemplate?.name, refer.referralProcessTemplate?.name]).toEqual([
    'Referral terms',
    'Referral process',
  ])
})
