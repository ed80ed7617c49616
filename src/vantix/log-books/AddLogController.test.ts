import { NO_REPLY } from '@demo/createDemoSite'
import { POWER_BOOK, RUN_TIME_BOOK } from '@demo/maintenance/logBooks'
import { expect, test } from 'vitest'
import { demo, expectLogged, started, told } from '@/common/testing/harness'
import { addLayer } from '@/common/ui/dialogs/backStack'
import { FormService } from '../api/FormService'
import { isLogged } from '../api/IotService'
import { readForm } from '../records/form'
import { atSite } from '../work-orders/testing/atSite'
import { AddLogController } from './AddLogController'

const READING = 'POST meter/v1/society/:site/unit/:unit/:kind/reading'

const generator = () => demo.site.graph.named('ASSET', 'Diesel generator')

async function entryForm(id: number, data: object = {}) {
  await atSite('groundstaff')
  const book = readForm((await FormService.getFormsByIds({ form_ids: [id] })).data!.find((form) => form.id === id)!)
  const outcomes: boolean[] = []
  const props = { parentObj: generator(), form: { ...book, data: { ...book.data, ...data } } }
  const log = await started(new AddLogController(props, ({ response }) => outcomes.push(isLogged(response))))
  return { log, outcomes }
}

test('a meter reading is filed under the configured unit, once, and a refused one stays in the form', async () => {
  const { log, outcomes } = await entryForm(POWER_BOOK)
  expect(log.previousLog).toMatch(/Grid: 48210 \| Dg: 1284$/)
  const { typed } = addLayer(() => {})
  const input = document.body.appendChild(document.createElement('input'))
  typed.notice({ type: 'focusin', target: input } as never)
  input.value = '0'

  Object.assign(log.values, { grid: 48_300, dg: 0, date_time: '2026-03-02T09:15' })
  await Promise.all([log.save(), log.save()])
  expect(told()).toEqual(['error: A reading cannot be lower than the one before.'])
  expect(typed.changed, 'closing the form still asks').toBe(true)

  log.onBlur('dg', 1290)
  await log.save()
  expect(outcomes).toEqual([false, true])
  expect(demo.sent(READING).at(-1)).toMatchObject({
    path: 'meter/v1/society/12/unit/DG-1/power/reading',
    query: { 'api-token': 'demo-token-3', 'user-id': '3' },
    body: { grid: '48300', dg: '1290', date_time: '2026-03-02 09:15:00' },
  })
})

test('an IoT entry carries its times as milliseconds', async () => {
  const { log, outcomes } = await entryForm(RUN_TIME_BOOK)
  log.onBlur('Start Time', '2026-03-02T09:15')
  await log.save()
  const [{ query, body } = {}] = demo.sent('POST iot/iot1/v1/run')
  expect([outcomes, query?.device]).toEqual([[true], String(generator()._ID)])
  expect(body).toMatchObject({ 'Start Time': String(new Date(2026, 2, 2, 9, 15).getTime()), Duration: '' })
})

test('nothing is saved to an address outside the services, or while the unit is unknown', async () => {
  const outside = await entryForm(POWER_BOOK, { api: { save: 'https://elsewhere.example/reading' } })
  await outside.log.save()
  expect(told()).toEqual([expect.stringMatching(/^error: Something went wrong/)])
  expectLogged(/unreachable/)
  demo.on('GET meter/v1/society/:site/unit/:unit/:kind/config', NO_REPLY)
  await (await entryForm(POWER_BOOK)).log.save()
  expect(demo.sent('POST *').filter(({ path }) => path.endsWith('reading'))).toEqual([])
})
