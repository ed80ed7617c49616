import { success } from '@demo/core/route'
import { expect, test } from 'vitest'
import { demo, waitUntilSettled, getShownMessages } from '@/common/testing/harness'
import { openScreen } from '@/admin/testing/openScreen'
import { ReferController } from './ReferController'

const ADD = 'POST main/society/:society/my/referral'
const TYPED = { name: 'Asha Rao', phone_no: '9811111111', city: 'Pune' }

test('required fields stand in the referral itself, and the filters see it after a reload', async () => {
  const refer = await openScreen(ReferController)
  const listed = () => refer.referHistoryList.table.rows.map(({ id }) => id)
  refer.changeView('history')
  await waitUntilSettled()
  refer.filterByType('ADMIN')
  expect(listed()).toEqual([1])

  refer.newRefer = TYPED
  await refer.onFormSubmit()
  expect(demo.sent(ADD)[0]!.body).toEqual({
    code: '12_1',
    name: 'Asha Rao',
    phone_no: '9811111111',
    data: { city: 'Pune' },
  })
  expect(refer.newRefer).toEqual({})

  refer.filterByType('ALL')
  await waitUntilSettled()
  refer.filterByType('ADMIN')
  expect(listed()).toEqual([1, 4])
  refer.filterByType('RESIDENT')
  expect(listed()).toEqual([2, 3])
})

test('a success without data is a refusal, and the form stays', async () => {
  demo.on(ADD, success(undefined, 'Referred before'))
  const refer = await openScreen(ReferController)
  refer.newRefer = TYPED
  await refer.onFormSubmit()
  expect([getShownMessages(), refer.newRefer]).toEqual([['error: Referred before'], TYPED])
})

test('the shared text is asked for only where the society has none of its own', async () => {
  const refer = await openScreen(ReferController)
  const asked = demo.sent('GET message/v1/gettemplatesbytype').map(({ query }) => `${query.type} ${query.customer_id}`)
  expect(asked).toEqual(['REFERRAL_COMMERCIAL_FORMAT 12', 'REFERRAL_PROCESS_FORMAT 12', 'REFERRAL_PROCESS_FORMAT 0'])
  expect([refer.referralTemplate?.name, refer.referralProcessTemplate?.name]).toEqual([
    'Referral terms',
    'Referral process',
  ])
})
