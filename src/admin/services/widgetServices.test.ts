import { success } from '@demo/core/route'
import { beforeEach, expect, test, vi } from 'vitest'
import { setPageRequestSettings } from '@/common/http/request'
import { getSignedInUser } from '@/common/session/session'
import { demo, signIn, useSettings } from '@/common/testing/harness'
import { DWLService } from './DWLService'
import { httpRequestInterceptor } from './httpRequestInterceptor'
import { IotService } from './IotService'
import { VantixService } from './VantixService'
import { VMSService } from './VMSService'

beforeEach(() => {
  setPageRequestSettings(httpRequestInterceptor)
  signIn('admin')
  demo.setReply('GET *', success())
})

test.each<[string, () => unknown]>([
  [
    'main/kpi/getComplaintSummary?society_id=12&from=a&to=b&complaint_type=',
    () => DWLService.getHelpDeskChart('a', 'b'),
  ],
  ['patrol/getPatrolling?from=a&to=b', () => VMSService.getPatrollingKpi('a', 'b')],
  [
    'ppm/v3/equipmentstatus?site_id=12&from=a&to=b&category_uuid=u',
    () => VantixService.getCriticalEquipmentStatus('a', 'b', { type: 'CATEGORY', uuid: 'u' }),
  ],
  [
    'ppm/v3/workorder/unassigned?society_id=12&from_date=a&to_date=b&category_filter=1&category_ids=3,9',
    () => VantixService.getUnassigendNotCompletedWorkorder('a', 'b', [3, 9]),
  ],
  [
    'ppm/v3/workorder/stats/betweendates?society_id=12&from_date=a&to_date=b',
    () => VantixService.getWoStatsBetweenDates('a', 'b', []),
  ],
  ['ppm/v3/workorder/stats?site_id=12', () => VantixService.getWoStats('', false)],
  [
    'ppm/v1/site/12/iot/data?type=ASSET&device=4&fields=7&from=2024-03-01 00:00:00&limit=ALL',
    () => VantixService.getIOTData('ASSET', 4, 7, { from: '2024-03-01', limit: 'ALL' }),
  ],
  [
    `iot/iot1/v1/waterreadings?site=12&_group_by=time,date,HH&_group_by_agg=sum:consumption&from=${Date.UTC(2024, 2, 1, 0, 0, 1)}&to=${Date.UTC(2024, 2, 2)}`,
    () => IotService.getWaterConsumptionChart('2024-03-01 00:00:00', '2024-03-01 23:59:59', 'HH', 'sum:consumption'),
  ],
])('%s', async (expected, call) => {
  await call()
  const { path, query, headers } = demo.requests[0]!
  const { 'api-token': _token, 'user-id': _user, ...own } = query
  const pairs = Object.entries(own).map((pair) => pair.join('='))
  const { api_token, id } = getSignedInUser()
  expect(`${path}?${pairs.join('&')}`).toBe(expected)
  expect(headers['dwl-auth']).toBe(`{"api-token":"${api_token}","user-id":${id},"site-id":12}`)
})

test('the export of item movements opens a window and sends nothing', () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  expect(VantixService.getItemTxn('w', 'a', 'b', 'export', [1, 2])).toBeUndefined()
  expect(open.mock.calls[0]![0]).toContain('view=export&categories[]=1&categories[]=2&api-token=')
  expect(demo.requests).toEqual([])
})

test('without an address for the patrol service, no request is sent', async () => {
  useSettings({ PATROL_KPI_URL: '' })
  await expect(VMSService.getPatrollingKpi('a', 'b')).rejects.toThrow()
  expect(demo.requests).toEqual([])
})
