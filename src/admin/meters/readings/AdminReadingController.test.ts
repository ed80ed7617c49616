import { NO_REPLY } from '@demo/createDemoSite'
import { refusal, success } from '@demo/core/route'
import { dateInMonth } from '@demo/core/sampleHelpers'
import { expect, test, vi } from 'vitest'
import { valuesForNextScreen } from '@/admin/services/valuesForNextScreen'
import { openScreen, openShell } from '@/admin/testing/openScreen'
import { globalCons } from '@/common/society/globalCons'
import {
  answerDialog,
  demo,
  expectLogged,
  waitUntilSettled,
  getTopmostDialogProps,
  startController,
  getShownMessages,
} from '@/common/testing/harness'
import { getDateDiff } from '../readingRecord'
import { ReadingController } from '../resident/ReadingController'
import { AdminReadingController } from './AdminReadingController'
import { getSearchKinds } from './readingSearch'

const METER = 'meter/v1/society/12'
const openReadingScreen = () => openScreen(AdminReadingController)
const PERIOD = { From: '2025-03-01', To: '2025-03-31' }

test('a refused reading stays in the form, but after an accepted one the date must be entered again', async () => {
  const { readingEntry } = await openReadingScreen()
  await waitUntilSettled(readingEntry.changeForm({ unit_no: 'B-102', date_time: dateInMonth(0, 15), grid: 1, dg: 400 }))
  await readingEntry.addReading()
  expect([getShownMessages(), readingEntry.meterObj.grid]).toEqual([['error: Previous GRID reading is more!'], 1])

  const grid = Math.ceil(Number(readingEntry.previousReading.value!.grid)) + 50
  readingEntry.changeForm({ grid })
  await waitUntilSettled(await readingEntry.addReading())
  expect(Number(readingEntry.previousReading.value!.grid)).toBe(grid)
  await readingEntry.addReading()
  expect(getShownMessages()).toContain('warning: Reading date is required!')
  const sent = demo.getRequests(`POST ${METER}/unit/B-102/addreading`)
  expect(sent).toHaveLength(2)
  expect(sent[1]!.query.METER_NO_TYPE).toBe('0')
  expect(sent[1]!.body).toEqual({
    unit_no: 'B-102',
    date_time: dateInMonth(0, 15),
    grid,
    dg: 400,
    society_id: 12,
    updated_by: 1,
  })
})

test.each([
  [{ grid: '900.00', dg: '20.00' }, 0],
  [{ grid: '900.00', dg: '0.00' }, 1],
  [{ grid: '0.00', dg: '0.00', tag: 'METER_CHANGE_READING' }, 0],
  [undefined, 0],
])('if the previous reading is %j, a reading with only the GRID value is sent %d times', async (last, times) => {
  const { readingEntry } = await openReadingScreen()
  demo.setReply(`GET ${METER}/unit/:unit/reading`, last ? success(last) : refusal('No Record found'))
  await waitUntilSettled(readingEntry.changeForm({ unit_no: 'B-102', grid: 99_000 }))
  await waitUntilSettled(await readingEntry.addReading())
  expect(demo.getRequests(`POST ${METER}/unit/B-102/addreading`)).toHaveLength(times)
})

test('if the response to a save is lost, the previous reading shows whether the new one was stored', async () => {
  expectLogged(/unreachable/)
  const { readingEntry } = await openReadingScreen()
  await waitUntilSettled(readingEntry.changeForm({ unit_no: 'B-102', grid: 99_000, dg: 9000 }))
  demo.setReply(`POST ${METER}/unit/:unit/addreading`, NO_REPLY)
  demo.setReply(`GET ${METER}/unit/:unit/reading`, success({ grid: 99_000 }))
  await waitUntilSettled(await readingEntry.addReading())
  expect([readingEntry.previousReading.value!.grid, readingEntry.meterObj.grid]).toEqual([99_000, 99_000])
})

test.each([
  [{ message: 'ERMTRRD02', metadata: { msg: 'Twice' } }, 'Reading already exist!'],
  [{ message: 'Refused', metadata: { msg: 'Twice' } }, 'Twice'],
  [{ message: 'Refused' }, 'Refused'],
])('the refusal %j is shown as "%s"', async (reply, text) => {
  const { readingEntry } = await openReadingScreen()
  demo.setReply(`POST ${METER}/unit/:unit/addreading`, { status: 'error', ...reply })
  readingEntry.changeForm({ unit_no: 'B-102' })
  await readingEntry.addReading()
  expect(getShownMessages()).toEqual([`error: ${text}`])
})

test('the unit from another screen is preset, and its late previous reading is not shown for the next unit', async () => {
  const screen = new AdminReadingController(await openShell())
  valuesForNextScreen.store('objCtrl', { flat_no: 'B-101' })
  const release = demo.holdReplies(`GET ${METER}/unit/B-101/reading`)
  const opening = startController(screen)
  expect(screen.readingEntry.meterObj.unit_no).toBe('B-101')
  screen.readingEntry.changeForm({ unit_no: 'B-102' })
  await expect.poll(() => screen.readingEntry.previousReading.value).toBeDefined()
  release()
  await opening
  expect(screen.readingEntry.previousReading.value!.unit_no).toBe('B-102')
})

test('the form for a new reading does not contain what was discarded before', async () => {
  const screen = await openReadingScreen()
  screen.openEntryForm()
  const emptyForm = screen.readingEntry.meterObj
  screen.readingEntry.changeForm({ unit_no: 'B-101', METER_NO_TYPE: 1, date_time: dateInMonth(-1, 3), grid: 5 })
  screen.page.close()
  screen.openEntryForm()
  expect(screen.readingEntry.meterObj).toEqual(emptyForm)
})

test('the search offers categories and then assets by name', async () => {
  await openReadingScreen()
  const { choices } = getSearchKinds().find(({ kind }) => kind === 'Asset')!.inputs[0]!
  const labels = choices!.map(({ label }) => label)
  expect(labels[0]).toMatch(/ - Category$/)
  expect(labels.join()).toContain('Diesel generator - ')
  expect(labels.join()).not.toContain('undefined')
})

test('each kind of search uses its own path, and the next page repeats the search', async () => {
  const screen = await openReadingScreen()
  const [category, asset] = [globalCons.asset_categories!, globalCons.assets!].map((map) => Object.keys(map)[0]!)
  const dates = { from_date: PERIOD.From, to_date: PERIOD.To }
  for (const [kind, inputs, path, query] of [
    ['Flat', { Unit: 'B-101', Meter: 1 }, 'unit/B-101/readings', { METER_NO_TYPE: '1' }],
    ['Period', { Text: 'B/1', ...PERIOD }, 'unitlike/B%2F1/readingsDate', { fromDate: PERIOD.From, toDate: PERIOD.To }],
    ['Asset', { Asset: category, ...PERIOD }, 'meterresource/readings', { ...dates, category_id: category }],
    ['Asset', { Asset: asset, ...PERIOD }, 'meterresource/readings', { ...dates, resource_no: asset }],
  ] as const) {
    await screen.searchItems(kind, inputs)
    await screen.readingPages.goToPage(2)
    const call = demo.requests.at(-1)!
    const { 'api-token': _token, 'user-id': _user, ...own } = call.query
    expect([call.path, own]).toEqual([
      `${METER}/${path}`,
      { per_page: '20', page_no: '2', METER_NO_TYPE: '0', ...query },
    ])
  }
  await screen.searchItems('Period', PERIOD)
  expect(getShownMessages()).toEqual(['warning: Please Enter cluster/tower/unit!'])
})

test.each([
  ['1', 'exportreadingascolumn'],
  ['0', 'unitsreadingsfortwodates'],
])('if the setting for readings as columns is %s, the export opens %s', async (setting, path) => {
  demo.setReply(
    `GET ${METER}/getsettings`,
    success({ settings: JSON.stringify({ export_reading_as_column: setting }) }),
  )
  const screen = await openReadingScreen()
  const opened = vi.spyOn(window, 'open').mockReturnValue(null)
  await screen.searchItems('Period', { Text: 'B', ...PERIOD, Export: true })
  expect(opened.mock.calls[0]![0]).toContain(
    `${path}?export=1&METER_NO_TYPE=0&from=2025-03-01&to=2025-03-31&unit_like=B&per_page=20&page_no=1&society_id=12`,
  )
})

test("a delete is sent to the meter of the row, and a reading of a meter change can't be deleted", async () => {
  const screen = await openReadingScreen()
  const rows = [{ unit_no: 'B-101' }, { unit_no: 'B-101', tag: 'METER_CHANGE_READING' }]
  demo.setReply(`GET ${METER}/unit/B-101/readings`, success(rows))
  demo.setReply(`POST ${METER}/unit/B-101/deletereading`, refusal('ERMTRRD14'))
  await screen.searchItems('Flat', { Unit: 'B-101', Meter: 3 })
  const [plain, ofChange] = screen.readingPages.rows
  await screen.searchItems('Flat', { Unit: 'B-101', Meter: 0 })
  await screen.openConfirm(ofChange!)
  void screen.openConfirm(plain!)
  await answerDialog({})
  expect(demo.getRequests(`POST ${METER}/unit/B-101/deletereading`)).toMatchObject([{ query: { METER_NO_TYPE: '3' } }])
  expect(getShownMessages()).toEqual([
    expect.stringMatching(/added through meter change/),
    'error: Readings are Freezed.',
  ])
})

test('an import shows a message for the error code of each row', async () => {
  const screen = await openReadingScreen()
  demo.setReply('POST main/importReadings', success([{ u: 'B-101', e: 'ERMTRRD02', m: 'Row 2' }], 'Imported'))
  void screen.uploadReading()
  await answerDialog({ file: new File(['x'], 'march.v2.xlsx') })
  expect(getTopmostDialogProps()!.display).toEqual({
    multiMessage: ['Imported', 'B-101 : Reading already exist!\nRow 2'],
  })
})

test.each([
  ['2025-03-02 03:30:00', '1 day 3 hrs'],
  ['2025-03-03 00:20:00', '2 day '],
  ['2025-03-01 00:59:00', ''],
  [null, ''],
])('the time until %s is "%s"', (to, text) => expect(getDateDiff('2025-03-01 00:00:00', to)).toBe(text))

test("a resident's readings are requested without a meter type, and the consumption only when its tab is opened", async () => {
  const screen = await openScreen(ReadingController, { as: 'resident' })
  expect(screen.readingPages.rows).toHaveLength(7)
  expect(demo.getRequests(`GET ${METER}/unit/A-101/readings`)[0]!.query).not.toHaveProperty('METER_NO_TYPE')
  expect(screen.mtrData.value).toBeUndefined()
  await waitUntilSettled(screen.changeView('stats'))
  expect(screen.mtrData.value).toHaveLength(6)
})
