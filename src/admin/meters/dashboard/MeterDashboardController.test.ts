import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { answerDialog, demo, waitUntilSettled, getShownMessages } from '@/common/testing/harness'
import { MeterDashboardController } from './MeterDashboardController'
import { parseSummary } from './syncSummary'

const SUMMARY = 'GET meter/v1/society/12/summaryreport'

test("the state of a sync is the same for a list and a map, and also if its data can't be parsed", () => {
  const runs = [
    { processed: '-1', data: '{"fetched":{"size":0}}' },
    { processed: 3, data: '{"error":"Timeout"}' },
    { processed: 0, data: '{"fetched":{"size":0}}' },
    { processed: 9, data: '{"fet' },
  ]
  for (const sync_detail of [runs, { ...runs }]) {
    const summary = parseSummary({ sync_detail })
    expect(summary.sync_detail.map(({ state }) => state)).toEqual(['danger', 'danger', 'warning', 'success'])
    expect(summary).toMatchObject({ api_err_count: 2, data_err_count: 1 })
  }
})

test('the reports use the chosen day and tower, and a refused e-mail shows the reason', async () => {
  const screen = await openScreen(MeterDashboardController)
  expect(screen.idleUnitsTable.rows[0]!.user_details!.flat_no).toBe(screen.idleUnitsTable.rows[0]!.unit_no)
  screen.getErrorReport({ cluster: 'E', tower: 'E1' })
  await waitUntilSettled(screen.loadSyncAndErrorReport('2025-03-04'))
  expect(demo.getRequests('GET main/report/meterreadingerrors').at(-1)!.query).toMatchObject({
    date: '2025-03-04',
    unit_like: 'E1',
  })

  demo.setReply(SUMMARY, refusal('No address is set.'))
  void screen.syncController.sendEmail()
  await answerDialog({ summary_only: true })
  expect(getShownMessages()).toEqual(['error: No address is set.'])
  expect(demo.getRequests(SUMMARY).map(({ query }) => query.send_email)).toEqual([undefined, undefined, '1'])
})
