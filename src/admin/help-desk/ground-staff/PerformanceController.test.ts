import { expect, onTestFinished, test, vi } from 'vitest'
import { demo, signIn, getShownMessages } from '@/common/testing/harness'
import { PerformanceController } from './PerformanceController'

async function openPerformance() {
  signIn('admin')
  const controller = new PerformanceController()
  await controller.loadTodaysPerformance(3)
  return controller
}

test.each([
  ['2027-01-03', 'week', '2026-12-27/2027-01-03'],
  ['2028-02-10', 'month', '2028-02-01/2028-02-29'],
] as const)('on %s the %s is %s', async (day, period, dates) => {
  const controller = await openPerformance()
  vi.setSystemTime(`${day}T12:00`)
  onTestFinished(() => void vi.useRealTimers())
  await controller.changePeriod(period)
  expect(demo.requests.at(-1)?.path).toBe(`main/complaintByStaffIdDate/3/${dates}`)
})

test('hours are rounded down, and no request is sent for an incomplete or future period', async () => {
  const rows = [2, '1.75', ''].map((spent_time) => ({ status: 'Open', spent_time }))
  demo.setReply('GET main/complaintByStaffIdDate/:staff/:from/:to', () => rows)
  const controller = await openPerformance()
  expect(controller.timeCount).toBe(3)

  const requestCount = demo.requests.length
  for (const toDate of ['', '2999-01-02']) {
    controller.inputData = { fromDate: '2999-01-01', toDate }
    await controller.btwnDateStaffComplaint()
  }
  expect(demo.requests).toHaveLength(requestCount)
  expect(controller.staffData.rows).toEqual([])
  expect(getShownMessages()).toEqual(['warning: Please select from-date and to-date !'])
})
