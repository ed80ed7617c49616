import { refusal, success } from '@demo/core/route'
import { expect, test } from 'vitest'
import { today } from '@/common/format/dates'
import { demo, expectLogged, startController, getShownMessages } from '@/common/testing/harness'
import { signInOnSite } from '@/vantix/api/testing/signInOnSite'
import {
  calculateDepreciation,
  DEPRECIATION_METHODS,
  getExactMonthsSince,
  type Method,
  type DepreciationParameters,
} from './depreciation'
import { getMaintenanceFigures } from './lifeFigures'
import { PPMLifeCycleCtrl } from './PPMLifeCycleCtrl'

const PATH = 'ppm/v3/asset/lifecycle'
const PUMP: DepreciationParameters = {
  'Purchase Cost': 1000,
  'Salvage Value': 100,
  Life: 10,
  'Installation Date': '2020-03-01',
  DepreciationMethod: 'straight',
}

const depreciatePump = (day: string, change: DepreciationParameters = {}) =>
  calculateDepreciation({ ...PUMP, ...change }, new Date(`${day}T00:00`))

function openLifeCycle(name: string, canUpdate = true) {
  signInOnSite('admin')
  return startController(new PPMLifeCycleCtrl(demo.site.graph.getByName('ASSET', name).uuid, canUpdate))
}

test('calculates straight-line depreciation after two years', () => {
  expect(depreciatePump('2022-03-01')).toEqual({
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
])('calculates the depreciation method "%s" on %s', (DepreciationMethod, day, annual, book) => {
  const figures = depreciatePump(day, { DepreciationMethod })
  expect(figures['Annual Depreciation Amount']).toBeCloseTo(annual, 2)
  expect(figures['Current Date Value']).toBeCloseTo(book, 2)
})

test.each(Object.keys(DEPRECIATION_METHODS) as Method[])(
  'the depreciation method "%s" reaches the salvage value without a jump at the end',
  (DepreciationMethod) => {
    for (const [Life, lastMinute] of [
      [10, '2030-02-28'],
      [2.5, '2022-08-31'],
      [0.5, '2020-08-31'],
    ] as const) {
      const figures = calculateDepreciation({ ...PUMP, DepreciationMethod, Life }, new Date(`${lastMinute}T23:59`))
      expect(figures['Current Date Value']).toBeCloseTo(100, 1)
    }
  },
)

test("the elapsed part of a month is a fraction of that month's length", () => {
  expect(getExactMonthsSince('2023-01-15', new Date('2023-03-01T00:00'))).toBe(1.5)
})

test.each<[DepreciationParameters, string]>([
  [{ 'Installation Date': '' }, 'Kindly fill all the fields'],
  [{ 'Purchase Cost': 0 }, 'Purchase Cost must be greater than 0.'],
  [{ Life: 0 }, 'Life must be greater than 0.'],
  [{ 'Salvage Value': 1001 }, "The Salvage Value can't be below 0 or above the Purchase Cost."],
])('invalid parameters %o are not calculated', async (change, text) => {
  const life = await openLifeCycle('Sump pump')
  life.form = { ...PUMP, ...change }
  await life.calculateAndSave()
  expect([getShownMessages(), life.form, demo.getRequests(`POST ${PATH}`)]).toEqual([
    [`warning: ${text}`],
    { ...PUMP, ...change },
    [],
  ])
})

test('the first save creates the record, even after a refusal, and further saves update it', async () => {
  const life = await openLifeCycle('Sump pump')
  const restoreReply = demo.setReply(`POST ${PATH}`, refusal('No.'))
  life.form = PUMP
  await life.calculateAndSave()
  expect([life.isUnsaved, life.depreciation?.Life]).toEqual([true, 10])

  restoreReply()
  await life.save()
  life.form = { ...PUMP, Life: 5 }
  await life.calculateAndSave()
  const stored = demo.site.graph.findAll('LIFECYCLE', {
    asset_uuid: demo.site.graph.getByName('ASSET', 'Sump pump').uuid,
  })
  expect(stored.map(({ depreciation }) => JSON.parse(depreciation)['Annual Depreciation Amount'])).toEqual([180])
  expect(life.isUnsaved).toBe(false)
})

test("if the record could not be loaded or a colleague has changed it, saving adds no second record and keeps the colleague's values", async () => {
  const stored = () => demo.site.graph.findAll('LIFECYCLE').map(({ depreciation }) => JSON.parse(depreciation))
  const before = stored().length
  const restoreReply = demo.setReply(`GET ${PATH}`, refusal('No.'))
  expectLogged(/No\./)
  const life = await openLifeCycle('Fire pump')
  life.form = PUMP
  await life.calculateAndSave()
  expect([stored().length, life.isUnsaved]).toEqual([before, true])
  restoreReply()
  await life.save()
  expect([stored().length, stored()[0].Life]).toEqual([before, PUMP.Life])

  const other = await openLifeCycle('Fire pump')
  life.form = { ...life.depreciation, Life: 5 }
  await life.calculateAndSave()
  other.form = { ...other.depreciation, 'Salvage Value': 50 }
  await other.calculateAndSave()
  expect(stored()[0]).toMatchObject({ Life: 5, 'Salvage Value': 50, 'Annual Depreciation Amount': 190 })
})

test("opening an asset saves today's amounts, unless the person can't edit it or the record is incomplete", async () => {
  const days = () => demo.getRequests(`PUT ${PATH}`).map(({ body }) => JSON.parse(body.depreciation)['Current Date'])
  await openLifeCycle('Fire pump')
  expect(getShownMessages()).toEqual([])
  expect((await openLifeCycle('Fire pump', false)).depreciation?.['Annual Depreciation Amount']).toBe(24_000)
  demo.setReply(`GET ${PATH}`, success([{ uuid: 'u', depreciation: '{"Life":0}' }]))
  await openLifeCycle('Fire pump')
  expect(days()).toEqual([today()])
})

test('adds up the costs of work orders and breakdowns, even if the service returns them as text', () => {
  const figures = getMaintenanceFigures({ total_wos: 3, total_log_time: '2.5', bc: '1000', lc: '200' }, 400)
  expect(figures.map(([, text]) => text)).toEqual(['3', '2.5', '0', '1,000', '0', '1,200', '0', '2,200'])
})
