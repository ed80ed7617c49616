import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { demo } from '@/common/testing/harness'
import { ComplaintReportController } from './ComplaintReportController'

test('the filter "Closed" includes resolved complaints, and a search for a unit empties the reports of the whole society', async () => {
  const reports = await openScreen(ComplaintReportController)
  Object.assign(reports.form, { fromDate: '2020-01-01', statuses: ['Closed', 'Open'] })
  await reports.searchItems()
  const natureRequest = demo.requests.find(({ path }) => path.includes('getNatureComplaintReportsByDate'))
  expect(natureRequest?.query.till_dated_status).toBe('Open,Closed,Resolved,')
  expect(reports.comByNature.rows).not.toEqual([])

  reports.form.unit = 'A-101'
  await reports.searchItems()
  expect(demo.requests.at(-1)?.path).toMatch(/getComplaintReportsByDate\/.*\/A-101$/)
  expect([reports.comByNature.rows, reports.byStaff.rows]).toEqual([[], []])
})

test.each([
  ['jobcards', [1, 2, 3]],
  ['paid', [2]],
  ['unpaid', [1, 3]],
] as const)('the filter "%s" lists the job cards %j', async (filter, listed) => {
  const cards = ['0.00', '0.5', null].map((charge, n) => ({ doc_id: n + 1, charge }))
  demo.setReply('GET main/getComplaintAndJobCardReportsByDate/:from/:to', () => cards)
  const reports = await openScreen(ComplaintReportController)
  await reports.searchJobCard()
  reports.jobcards = filter
  expect(reports.jobCards.table.rows.map(({ doc_id }) => doc_id)).toEqual(listed)
})
