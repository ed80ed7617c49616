import { expect, onTestFinished, test, vi } from 'vitest'
import { demo, signIn, getShownMessages } from '@/common/testing/harness'
import { PerformanceController } from './PerformanceController'

async function opened() {
  signIn('admin')
  const work = new PerformanceController()
  await work.open(3)
  return work
}

test.each([
  ['2027-01-03', 'week', '2026-12-27/2027-01-03'],
  ['2028-02-10', 'month', '2028-02-01/2028-02-29'],
] as const)('on %s the %s is %s', async (day, period, dates) => {
  const work = await opened()
  vi.setSystemTime(`${day}T12:00`)
  onTestFinished(() => void vi.useRealTimers())
  await work.choose(period)
  expect(demo.requests.at(-1)?.path).toBe(`main/complaintByStaffIdDate/3/${dates}`)
})

test('only whole hours count, and a period that is incomplete or yet to come is not asked for', async () => {
  const rows = [2, '1.75', ''].map((spent_time) => ({ status: 'Open', spent_time }))
  demo.on('GET main/complaintByStaffIdDate/:staff/:from/:to', () => rows)
  const work = await opened()
  expect(work.timeCount).toBe(3)

  const asked = demo.requests.length
  for (const toDate of ['', '2999-01-02']) {
    work.inputData = { fromDate: '2999-01-01', toDate }
    await work.btwnDateStaffComplaint()
  }
  expect(demo.requests).toHaveLength(asked)
  expect(work.staffData.rows).toEqual([])
  expect(getShownMessages()).toEqual(['warning: Please select from-date and to-date !'])
})
