import { NO_REPLY } from '@demo/createDemoSite'
import { POWER_BOOK, RUN_TIME_BOOK } from '@demo/maintenance/logBooks'
import { expect, onTestFinished, test, vi } from 'vitest'
import { h, render } from 'vue'
import { demo, expectLogged, startController, getShownMessages } from '@/common/testing/harness'
import { addOpenView } from '@/common/ui/dialogs/backStack'
import { FormService } from '../api/FormService'
import { isIotSuccess } from '../api/IotService'
import { parseForm, type PPMField } from '../records/form'
import { openSiteAs } from '../work-orders/testing/openSiteAs'
import { AddLogController } from './AddLogController'
import EntryFields from './EntryFields.vue'

const READING = 'POST meter/v1/society/:site/unit/:unit/:kind/reading'

const getGenerator = () => demo.site.graph.getByName('ASSET', 'Diesel generator')

async function openEntryForm(id: number, data: object = {}, fields?: PPMField[]) {
  await openSiteAs('groundstaff')
  const book = parseForm((await FormService.getFormsByIds({ form_ids: [id] })).data!.find((form) => form.id === id)!)
  const outcomes: boolean[] = []
  const props = {
    parentObj: getGenerator(),
    form: { ...book, data: { ...book.data, ...data }, fields: fields ?? book.fields },
  }
  const open = () =>
    startController(new AddLogController(props, ({ response }) => outcomes.push(isIotSuccess(response))))
  return { log: await open(), outcomes, openAnew: open }
}

async function storeWithoutReply(_: unknown, reply: () => unknown) {
  await reply()
  return NO_REPLY
}

test('a meter reading is stored once under the configured unit, and a refused one stays in the form', async () => {
  const { log, outcomes } = await openEntryForm(POWER_BOOK)
  expect(log.previousReadingText).toMatch(/Grid: 48210 \| Dg: 1284$/)
  const { inputTracker } = addOpenView(() => {})
  const input = document.body.appendChild(document.createElement('input'))
  inputTracker.trackInput({ type: 'focusin', target: input } as never)
  input.value = '0'

  Object.assign(log.values, { grid: 48_300, dg: 0, date_time: '2026-03-02T09:15' })
  await Promise.all([log.saveEntry(), log.saveEntry()])
  expect(getShownMessages()).toEqual(['error: A reading cannot be lower than the one before.'])
  expect(inputTracker.hasChanges, 'closing the form still asks').toBe(true)

  log.onBlur('dg', 1290)
  await log.saveEntry()
  expect(outcomes).toEqual([false, true])
  expect(demo.getRequests(READING).at(-1)).toMatchObject({
    path: 'meter/v1/society/12/unit/DG-1/power/reading',
    query: { 'api-token': 'demo-token-3', 'user-id': '3' },
    body: { grid: '48300', dg: '1290', date_time: '2026-03-02 09:15:00' },
  })
})

test('the times of an IoT entry are sent in milliseconds', async () => {
  const { log, outcomes } = await openEntryForm(RUN_TIME_BOOK)
  log.onBlur('Start Time', '2026-03-02T09:15')
  await log.saveEntry()
  const [{ query, body } = {}] = demo.getRequests('POST iot/iot1/v1/run')
  expect([outcomes, query?.device]).toEqual([[true], String(getGenerator()._ID)])
  expect(body).toMatchObject({ 'Start Time': String(new Date(2026, 2, 2, 9, 15).getTime()), Duration: '' })
})

test('a column offers its own choices, even if work orders have a field with the same name', async () => {
  const column = { id: 1, name: 'Status', col_name: 'Status', type: 'dropdown', is_system: 1 } as const
  const { log } = await openEntryForm(RUN_TIME_BOOK, {}, [{ ...column, option: ['Running', 'Stopped'] }])
  const host = document.body.appendChild(document.createElement('form'))
  render(h(EntryFields, { entryForm: log }), host)
  onTestFinished(() => render(null, host))
  expect([...host.querySelectorAll('option')].map(({ value }) => value)).toEqual(['', 'Running', 'Stopped'])
})

test("nothing is sent to an address outside our services, or if the meter's unit is unknown", async () => {
  const outside = await openEntryForm(POWER_BOOK, { api: { save: 'https://elsewhere.example/reading' } })
  await outside.log.saveEntry()
  expect(getShownMessages()).toEqual([expect.stringMatching(/^error: Something went wrong/)])
  expectLogged(/unreachable/)
  demo.setReply('GET meter/v1/society/:site/unit/:unit/:kind/config', NO_REPLY)
  await (await openEntryForm(POWER_BOOK)).log.saveEntry()
  expect(demo.getRequests('POST *').filter(({ path }) => path.endsWith('reading'))).toEqual([])
})

test.each([
  [POWER_BOOK, { grid: 48_300, dg: 1290 }, READING],
  [RUN_TIME_BOOK, { 'Start Time': '2026-03-02T09:15', Duration: 2 }, 'POST iot/iot1/v1/run'],
])('an entry of log book %i that was stored without a response is not stored again', async (id, values, call) => {
  expectLogged(/unreachable/)
  const { log, outcomes } = await openEntryForm(id)
  const restoreReply = demo.setReply(call, storeWithoutReply)
  Object.assign(log.values, values)
  await log.saveEntry()
  await log.saveEntry()
  expect([outcomes, demo.getRequests(call).length]).toEqual([[true], 1])
  restoreReply()
  log.onBlur(Object.keys(values)[1]!, 1300)
  await log.saveEntry()
  expect(demo.getRequests(call)).toHaveLength(2)
})

test.each([
  ['an hour later is not stored again, until it is saved once more', 2, 1, 'info: Already added'],
  ['on the next day is a new entry', 3, 2, 'success: Reading added.'],
])('after a save without a response, the same entry in a new form %s', async (_, day, times, lastMessage) => {
  expectLogged(/unreachable/)
  vi.useFakeTimers({ now: new Date(2026, 2, 2, 9), toFake: ['Date'] })
  const { log, outcomes, openAnew } = await openEntryForm(POWER_BOOK)
  const restoreReply = demo.setReply(READING, storeWithoutReply)
  const enterAndSave = async (form: AddLogController) => {
    for (const [key, value] of Object.entries({ grid: 48_300, dg: 1290 })) form.onBlur(key, value)
    await form.saveEntry()
  }
  await enterAndSave(log)
  restoreReply()
  vi.setSystemTime(new Date(2026, 2, day, 10))
  await enterAndSave(await openAnew())
  expect([outcomes, demo.getRequests(READING).length, getShownMessages().at(-1)]).toEqual([[true], times, lastMessage])
  await enterAndSave(await openAnew())
  expect(demo.getRequests(READING)).toHaveLength(times + 1)
})

test('the time of a reading is the time when it was entered, unless the person changes it', async () => {
  const at = (hour: number) => new Date(2026, 2, 2, hour)
  vi.useFakeTimers({ now: at(9), toFake: ['Date'] })
  const { log } = await openEntryForm(POWER_BOOK)
  vi.setSystemTime(at(11))
  log.onBlur('grid', 48_300)
  expect(log.values.date_time).toBe('2026-03-02 11:00:00')

  log.onBlur('date_time', '2026-03-02T10:45')
  log.onBlur('dg', 1290)
  expect(log.values.date_time).toBe('2026-03-02T10:45')
})
