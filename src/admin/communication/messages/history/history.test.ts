import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { demo, getShownMessages } from '@/common/testing/harness'
import { CampaignsController } from '../campaigns/CampaignsController'
import { textOf } from './campaignRecord'

const open = (path: string) => openScreen(CampaignsController, { path })

function lastAsked() {
  const { path, query } = demo.requests.at(-1)!
  const { status, tag_like, user_id, ref_id, page_no } = query
  return { path, status, tag_like, user_id, ref_id, page_no }
}

test('a user is looked for among the recipients, and a service in every status, on every page', async () => {
  const { history } = await open('/sms')
  const path = 'message/v1/getsmss'
  await history.showStatus('FAILED')
  await history.showUser(103)
  expect(lastAsked()).toEqual({ path, status: 'FAILED', user_id: '103', page_no: '1' })
  await history.find('service', 'BILL')
  await history.pages.goTo(2)
  expect(lastAsked()).toEqual({ path, tag_like: 'BILL', ref_id: '0', page_no: '2' })
})

test('a keyword stays one segment of the path, and finding nothing is no failure', async () => {
  const { history } = await open('/email')
  await history.find('keyword', 'a/b?')
  expect(demo.sent('GET message/v1/email/keyword/:keyword')).toHaveLength(1)
  expect([history.pages.rows, history.pages.failed, getShownMessages()]).toEqual([[], false, []])
  await history.showUser(103, 'drill')
  expect(lastAsked()).toMatchObject({ path: 'message/v1/email/keyword/drill', user_id: '103' })
})

test.each([
  ['<p>Water &amp; power</p><p>are off.</p>', /^Water & power\s+are off\.$/],
  ['From < 5 to > 6: a&copy=1', /^From < 5 to > 6: a&copy=1$/],
  [undefined, /^$/],
])('the SMS %j is shown without markup, and else as it is', (message, shown) => {
  expect(textOf({ id: 1, message })).toMatch(shown)
})

test("a recipient's entry opens the recipients and the preview of its campaign", async () => {
  const { history } = await open('/email')
  const head = history.pages.rows[1]!
  await history.getEmailSmsData(head)
  const { rows } = history.recipients
  await history.getEmailSmsData(rows[0]!)
  expect(history.recipients.rows).toEqual(rows)
  expect(history.rendered.value).toContain(head.message)
})

test('usage needs its period, the first day first', async () => {
  const { usage } = await open('/sms')
  await usage.getUsedSMSHistory()
  expect(getShownMessages()).toEqual(['warning: Please select from date !'])
  usage.SmsObject = { from: '2020-01-01', to: '2099-01-31' }
  await usage.getSMSRechargeHistory()
  expect(lastAsked().path).toBe('message/v1/getsmsrechargehistory/12/2020-01-01/2099-01-31')
})
