import { refusal } from '@demo/core/route'
import { expect, test, vi } from 'vitest'
import { demo, startController, getShownMessages } from '@/common/testing/harness'
import { site } from '../frame/siteCaches'
import { openSiteAs } from '../work-orders/testing/atSite'
import { AddReadingController } from './AddReadingController'
import { IotHistoryController } from './history/IotHistoryController'
import { createChartSamples } from './history/series'
import { createReading, getEfficiencyVerdict } from './reading'

const getGenerator = () => demo.site.graph.named('ASSET', 'Diesel generator')

test('a reading is computed by the rules of its form, checked, and not taken for saved when refused', async () => {
  await openSiteAs('admin')
  const form = new AddReadingController({
    parentObj: getGenerator(),
    formData: createReading([{ 'End Unit': '' }, { 'End Unit': '100.7' }, { 'End Unit': '60' }]),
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
  demo.on('POST iot/iot1/v1/reading', refusal('Closed'))
  expect(await form.save()).toBe(false)
  const sent = { 'Start Time': String(+new Date(2026, 2, 2, 9)), Duration: '2', 'Total Unit': '60', Fuel: '' }
  expect(demo.bodies('POST iot/iot1/v1/reading')).toMatchObject([sent])
})

test('both limits of the efficiency count as needing maintenance', () => {
  const tones = [0.81, '0.8', 0.4, 0, null].map((efficiency) => getEfficiencyVerdict({ efficiency })?.tone)
  expect(tones).toEqual(['success', 'warning', 'warning', 'error', undefined])
})

test('differences skip what is no number, and a Sunday is grouped with the week after it', () => {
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

test('a corrected point becomes a manual one, and one that was not deleted stays', async () => {
  await openSiteAs('admin')
  const field = site.allFields['Run Hours']!
  const history = await startController(new IotHistoryController({ device: getGenerator(), field }))
  const { _ID } = history.points.value![0]!
  history.editPoint(history.points.value![0]!)
  history.onBlur(field.name, 1900)
  await history.savePoint()
  demo.on('DELETE ppm/v1/site/:site/iot/data', () => ({ status: 'success', data: { success: 0 } }))
  await history.deletePoint(history.points.value![0]!)
  expect(history.points.value![0]).toMatchObject({ _ID, tp: 'M', [field.id]: '1900' })
})

test('a history shows values as the form does: a location by its name, a switch as a word', async () => {
  await openSiteAs('admin')
  const newest = async (wanted: string) => {
    const field = Object.values(site.allFields).find(({ type }) => type === wanted)!
    const history = await startController(new IotHistoryController({ device: getGenerator(), field }))
    if (wanted === 'select_location') await vi.waitFor(() => expect(site.locations).toBeDefined())
    return history.columns[1]!.text!(history.points.value![0]!)
  }
  expect(await newest('select_location')).toBe('Generator yard')
  expect(await newest('toggle')).toBe('Yes')
  expect(await newest('datetime')).toMatch(/^\d\d \w{3} \d{4}, \d+:\d\d [AP]M$/)
})
