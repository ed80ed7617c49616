import { refusal, success } from '@demo/core/route'
import { expect, test } from 'vitest'
import { today } from '@/common/format/dates'
import { demo, expectLogged, started, told } from '@/common/testing/harness'
import { onSite } from '@/vantix/api/testing/onSite'
import { depreciate, METHODS, monthsSince, type Method, type Parameters } from './depreciation'
import { workFigures } from './lifeFigures'
import { PPMLifeCycleCtrl } from './PPMLifeCycleCtrl'

const PATH = 'ppm/v3/asset/lifecycle'
const PUMP: Parameters = {
  'Purchase Cost': 1000,
  'Salvage Value': 100,
  Life: 10,
  'Installation Date': '2020-03-01',
  DepreciationMethod: 'straight',
}

const on = (day: string, change: Parameters = {}) => depreciate({ ...PUMP, ...change }, new Date(`${day}T00:00`))

function openLife(name: string, mayUpdate = true) {
  onSite('admin')
  return started(new PPMLifeCycleCtrl(demo.site.graph.named('ASSET', name).uuid, mayUpdate))
}

test('a straight line, two years in', () => {
  expect(on('2022-03-01')).toEqual({
    'Total Depreciable Cost': 900,
    'Annual Depreciation Amount': 90,
    'Monthly Depreciation Amount': 7.5,
    'Depreciation Rate': 9,
    'Current Date': '2022-03-01',
    'Current Diff': 24,
    'Current Date Depreciated': 180,
    'Current Date Value': 820,
  })
})

test.each<[Method, day: string, annual: number, book: number]>([
  ['straight', '2031-03-01', 90, 100],
  ['straight', '2019-03-01', 90, 1000],
  ['double', '2022-09-01', 128, 576],
  ['sum', '2022-03-01', 130.91, 689.09],
  ['square', '2022-03-01', 149.61, 576.88],
])('%s on %s', (DepreciationMethod, day, annual, book) => {
  const figures = on(day, { DepreciationMethod })
  expect(figures['Annual Depreciation Amount']).toBeCloseTo(annual, 2)
  expect(figures['Current Date Value']).toBeCloseTo(book, 2)
})

test.each(Object.keys(METHODS) as Method[])('%s arrives at the salvage value without a jump', (DepreciationMethod) => {
  for (const [Life, lastMinute] of [
    [10, '2030-02-28'],
    [2.5, '2022-08-31'],
    [0.5, '2020-08-31'],
  ] as const) {
    const figures = depreciate({ ...PUMP, DepreciationMethod, Life }, new Date(`${lastMinute}T23:59`))
    expect(figures['Current Date Value']).toBeCloseTo(100, 1)
  }
})

test('a begun month counts by its own length', () => {
  expect(monthsSince('2023-01-15', new Date('2023-03-01T00:00'))).toBe(1.5)
})

test.each<[Parameters, string]>([
  [{ 'Installation Date': '' }, 'Kindly fill all the fields'],
  [{ 'Purchase Cost': 0 }, 'Purchase Cost must be greater than 0.'],
  [{ Life: 0 }, 'Life must be greater than 0.'],
  [{ 'Salvage Value': 1001 }, 'Salvage Value must lie between 0 and the Purchase Cost.'],
])('%o is not calculated', async (change, text) => {
  const life = await openLife('Sump pump')
  life.form = { ...PUMP, ...change }
  await life.calculate()
  expect([told(), life.form, demo.sent(`POST ${PATH}`)]).toEqual([[`warning: ${text}`], { ...PUMP, ...change }, []])
})

test('the record is created once, also after a refusal, and replaced from then on', async () => {
  const life = await openLife('Sump pump')
  const mend = demo.on(`POST ${PATH}`, refusal('No.'))
  life.form = PUMP
  await life.calculate()
  expect([life.isUnsaved, life.depreciation?.Life]).toEqual([true, 10])

  mend()
  await life.save()
  life.form = { ...PUMP, Life: 5 }
  await life.calculate()
  const stored = demo.site.graph.all('LIFECYCLE', { asset_uuid: demo.site.graph.named('ASSET', 'Sump pump').uuid })
  expect(stored.map(({ depreciation }) => JSON.parse(depreciation)['Annual Depreciation Amount'])).toEqual([180])
  expect(life.isUnsaved).toBe(false)
})

test("a record that could not be read or that somebody else has changed isn't doubled, and keeps what is theirs", async () => {
  const stored = () => demo.site.graph.all('LIFECYCLE').map(({ depreciation }) => JSON.parse(depreciation))
  const before = stored().length
  const mend = demo.on(`GET ${PATH}`, refusal('No.'))
  expectLogged(/No\./)
  const life = await openLife('Fire pump')
  life.form = PUMP
  await life.calculate()
  expect([stored().length, life.isUnsaved]).toEqual([before, true])
  mend()
  await life.save()
  expect([stored().length, stored()[0].Life]).toEqual([before, PUMP.Life])

  const other = await openLife('Fire pump')
  life.form = { ...life.depreciation, Life: 5 }
  await life.calculate()
  other.form = { ...other.depreciation, 'Salvage Value': 50 }
  await other.calculate()
  expect(stored()[0]).toMatchObject({ Life: 5, 'Salvage Value': 50, 'Annual Depreciation Amount': 190 })
})

test('a look stores the figures of today, unless it may only read or the record is incomplete', async () => {
  const days = () => demo.sent(`PUT ${PATH}`).map(({ body }) => JSON.parse(body.depreciation)['Current Date'])
  await openLife('Fire pump')
  expect(told()).toEqual([])
  expect((await openLife('Fire pump', false)).depreciation?.['Annual Depreciation Amount']).toBe(24_000)
  demo.on(`GET ${PATH}`, success([{ uuid: 'u', depreciation: '{"Life":0}' }]))
  await openLife('Fire pump')
  expect(days()).toEqual([today()])
})

test('the costs of the work add up, also from texts', () => {
  const figures = workFigures({ total_wos: 3, total_log_time: '2.5', bc: '1000', lc: '200' }, 400)
  expect(figures.map(([, text]) => text)).toEqual(['3', '2.5', '0', '1,000', '0', '1,200', '0', '2,200'])
})
