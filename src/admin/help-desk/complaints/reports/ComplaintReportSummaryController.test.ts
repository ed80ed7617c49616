import { expect, test, vi } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { today } from '@/common/format/dates'
import { answerDialog } from '@/common/testing/harness'
import { ComplaintReportSummaryController } from './ComplaintReportSummaryController'

test('an export uses today if no date is set, and its address contains only the chosen lists and options', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  const summary = await openScreen(ComplaintReportSummaryController)
  summary.clearAll()
  summary.exportComplaintReport()

  void summary.exportComplaintReport_v2()
  const lists = { cluster_list: [], tower_list: ['A&B'], status_list: [], com_area_list: [], nature_list: [201] }
  await answerDialog({ fromDate: '2026-03-01', toDate: '2026-03-05', ...lists, comment: false, includeClosed: true })

  expect(open.mock.calls.map(([address]) => String(address).split('&user-id=1&')[1])).toEqual([
    `from=${today()}&to=${today()}&export=1&comment=0`,
    'from=2026-03-01&to=2026-03-05&tower_list=%5B%22A%26B%22%5D&nature_list=%5B201%5D&include_closed=1&export=1',
  ])
})
