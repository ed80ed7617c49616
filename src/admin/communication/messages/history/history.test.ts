import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { demo, getShownMessages } from '@/common/testing/harness'
import { CampaignsController } from '../campaigns/CampaignsController'
import { getPlainText } from './campaignRecord'

const openCampaigns = (path: string) => openScreen(CampaignsController, { path })

function getLastRequest() {
  const { path, query } = demo.requests.at(-1)!
  const { status, tag_like, user_id, ref_id, page_no } = query
  return { path, status, tag_like, user_id, ref_id, page_no }
}

test('a filter by user lists the entries of recipients, and a search by service lists every status on all pages', async () => {
  const { history } = await openCampaigns('/sms')
  const path = 'message/v1/getsmss'
  await history.filterByStatus('FAILED')
  await history.filterByUser(103)
  expect(getLastRequest()).toEqual({ path, status: 'FAILED', user_id: '103', page_no: '1' })
  await history.searchByText('service', 'BILL')
  await history.campaignPages.goToPage(2)
  expect(getLastRequest()).toEqual({ path, tag_like: 'BILL', ref_id: '0', page_no: '2' })
})

test('a keyword with special characters is one segment of the path, and an empty result is no error', async () => {
  const { history } = await openCampaigns('/email')
  await history.searchByText('keyword', 'a/b?')
  expect(demo.getRequests('GET message/v1/email/keyword/:keyword')).toHaveLength(1)
  expect([history.campaignPages.rows, history.campaignPages.failed, getShownMessages()]).toEqual([[], false, []])
  await history.filterByUser(103, 'drill')
  expect(getLastRequest()).toMatchObject({ path: 'message/v1/email/keyword/drill', user_id: '103' })
})

test.each([
  ['<p>Water &amp; power</p><p>are off.</p>', /^Water & power\s+are off\.$/],
  ['From < 5 to > 6: a&copy=1', /^From < 5 to > 6: a&copy=1$/],
  [undefined, /^$/],
])('the SMS %j is shown without markup', (message, expectedText) => {
  expect(getPlainText({ id: 1, message })).toMatch(expectedText)
})

test("opening a recipient's entry shows all recipients and the preview of its campaign", async () => {
  const { history } = await openCampaigns('/email')
  const campaign = history.campaignPages.rows[1]!
  await history.getEmailSmsData(campaign)
  const { rows } = history.recipientList
  await history.getEmailSmsData(rows[0]!)
  expect(history.recipientList.rows).toEqual(rows)
  expect(history.rendered.value).toContain(campaign.message)
})

test('the SMS usage needs a period, and a missing start date is reported first', async () => {
  const { usage } = await openCampaigns('/sms')
  await usage.getUsedSMSHistory()
  expect(getShownMessages()).toEqual(['warning: Please select from date !'])
  usage.SmsObject = { from: '2020-01-01', to: '2099-01-31' }
  await usage.getSMSRechargeHistory()
  expect(getLastRequest().path).toBe('message/v1/getsmsrechargehistory/12/2020-01-01/2099-01-31')
})
