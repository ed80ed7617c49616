import { refusal } from '@demo/core/route'
import { expect, test, vi } from 'vitest'
import { demo, startController, getShownMessages } from '@/common/testing/harness'
import { site } from '../frame/siteCaches'
import { openSiteAs } from '../work-orders/testing/openSiteAs'
import { AddReadingController } from './AddReadingController'
import { IotHistoryController } from './history/IotHistoryController'
import { createChartSamples } from './history/chartSamples'
import { createInitialValues, getEfficiencyVerdict } from './reading'

const getGenerator = () => demo.site.graph.getByName('ASSET', 'Diesel generator')

test("a reading is computed by the form's rules and validated, and a refused one does not count as saved", async () => {
  await openSiteAs('admin')
  const form = new AddReadingController({
    parentObj: getGenerator(),
    formData: createInitialValues([{ 'End Unit': '' }, { 'End Unit': '100.7' }, { 'End Unit': '60' }]),
  })
  form.onChangeField('Start Time', '2026-03-02T09:00')
  form.onChangeField('End Time', '2026-03-02T11:00')
  form.onChangeField('End Unit', 90)
  expect([await form.save(), getShownMessages()]).toEqual([
    false,
    ['warning: Total unit should be 0 or any Positive number'],
  ])

  form.onChangeField('End Unit', '')
  expect(form.values['Total Unit']).toBe('')
  form.onBlur('Total Unit', 7)
  form.onChangeField('Start Unit', '')
  expect(form.values['Total Unit']).toBe(7)
  form.onChangeField('Start Unit', 100)
  form.onChangeField('End Unit', 160)
  demo.setReply('POST iot/iot1/v1/reading', refusal('Closed'))
  expect(await form.save()).toBe(false)
  const sent = { 'Start Time': String(+new Date(2026, 2, 2, 9)), Duration: '2', 'Total Unit': '60', Fuel: '' }
  expect(demo.getBodies('POST iot/iot1/v1/reading')).toMatchObject([sent])
})

test('an efficiency of exactly 0.8 or 0.4 means that maintenance is needed', () => {
  const tones = [0.81, '0.8', 0.4, 0, null].map((efficiency) => getEfficiencyVerdict({ efficiency })?.tone)
  expect(tones).toEqual(['success', 'warning', 'warning', 'error', undefined])
})

test("differences ignore values that aren't numbers, and a Sunday is grouped with the days after it", () => {
  const day = (date: number) => +new Date(2026, 2, date)
  const points = Object.entries({ 6: '10', 7: '12.5', 8: '20', 9: '', 10: '21' })
    .map(([date, value]) => ({ _ID: date, at: String(day(Number(date))), 5: value }))
    .reverse()
  expect(createChartSamples(points, 5, { show_delta: true })).toEqual([
    [day(10), 1],
    [day(8), 7.5],
    [day(7), 2.5],
  ])
  expect(createChartSamples(points, 5, { show_delta: false, group_by: 'week', aggregate: 'sum' })).toEqual([
    [day(9), 41],
    [day(2), 22.5],
  ])
})

test('a corrected point is marked as entered by hand, and a point stays if its deletion failed', async () => {
  await openSiteAs('admin')
  const field = site.allFields['Run Hours']!
  const history = await startController(new IotHistoryController({ device: getGenerator(), field }))
  const { _ID } = history.points.value![0]!
  history.editPoint(history.points.value![0]!)
  history.onBlur(field.name, 1900)
  await history.savePoint()
  demo.setReply('DELETE ppm/v1/site/:site/iot/data', () => ({ status: 'success', data: { success: 0 } }))
  await history.deletePoint(history.points.value![0]!)
  expect(history.points.value![0]).toMatchObject({ _ID, tp: 'M', [field.id]: '1900' })
})

test('the history shows the name of a location, and "Yes" for a switch', async () => {
  await openSiteAs('admin')
  const getNewestText = async (fieldType: string) => {
    const field = Object.values(site.allFields).find(({ type }) => type === fieldType)!
    const history = await startController(new IotHistoryController({ device: getGenerator(), field }))
    if (fieldType === 'select_location') await vi.waitFor(() => expect(site.locations).toBeDefined())
    return history.columns[1]!.text!(history.points.value![0]!)
  }
  expect(await getNewestText('select_location')).toBe('Generator yard')
  expect(await getNewestText('toggle')).toBe('Yes')
  expect(await getNewestText('datetime')).toMatch(/^\d\d \w{3} \d{4}, \d+:\d\d [AP]M$/)
})
