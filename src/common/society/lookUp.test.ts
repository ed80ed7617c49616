import { refusal, success } from '@demo/core/route'
import { NO_REPLY } from '@demo/createDemoSite'
import { beforeEach, expect, test } from 'vitest'
import { computed } from 'vue'
import { DataService } from '../http/DataService'
import { endSession } from '../session/session'
import { demo, signIn, waitOneTurn } from '../testing/harness'
import { createLookUp } from './lookUp'

const GATES = 'GET main/gates'
const gates = createLookUp('gates', () => DataService.getRequest('gates'))
const named = (name: string) => success([{ id: 1, name }])

beforeEach(() => void signIn('admin'))

test('one request serves all who ask, until a change or another account', async () => {
  const shown = computed(() => gates.getName('1'))
  expect(shown.value).toBe('')
  demo.on(GATES, named('North'))
  await Promise.all([gates.load(), gates.load()])
  await gates.load()
  expect([shown.value, demo.requests.length]).toEqual(['North', 1])

  demo.on(GATES, named('South'))
  await gates.reload()
  expect([shown.value, gates.choices]).toEqual(['South', [{ value: 1, label: 'South' }]])

  endSession()
  expect(gates.rows, 'while nobody is signed in').toHaveLength(1)
  signIn('supervisor')
  expect(gates.rows).toEqual([])
})

test.each([
  ['a refusal', refusal('Not today.'), 'Not today.'],
  ['a reply without a list', success({ gate: 1 }), expect.any(String)],
  ['no reply', NO_REPLY, expect.any(String)],
  ['none of what was there', success([]), expect.any(String)],
] as const)('%s is no empty list, keeps the old rows, and is asked again', async (_, reply, failure) => {
  demo.on(GATES, named('North'))
  await gates.load()
  demo.on(GATES, reply)
  await gates.reload()
  expect([gates.failure, gates.loading, gates.getName(1)]).toEqual([failure, false, 'North'])
  await expect(gates.load()).rejects.toThrow()

  demo.on(GATES, named('South'))
  expect([await gates.load(), gates.failure]).toEqual([[{ id: 1, name: 'South' }], undefined])
})

test('in the morning it is read anew unseen, and stays in use where that fails', async () => {
  demo.on(GATES, named('North'))
  await gates.load()
  demo.on(GATES, NO_REPLY)
  await gates.refreshSilently()
  expect([gates.failure, gates.getName(1)]).toEqual([undefined, 'North'])
  demo.on(GATES, named('South'))
  const reading = gates.refreshSilently()
  expect([gates.loading, gates.getName(1)]).toEqual([false, 'North'])
  await reading
  expect([gates.getName(1), (await gates.load())[0]?.name]).toEqual(['South', 'South'])

  const mend = demo.on(GATES, NO_REPLY)
  await gates.reload()
  mend()
  demo.on(GATES, named('West'))
  await gates.refreshSilently()
  expect([gates.failure, gates.getName(1)], 'after an evening without a network').toEqual([undefined, 'West'])
})

test('a slow load from before a change does not bring the old rows back', async () => {
  let arrive = () => {}
  demo.on(GATES, () => new Promise((resolve) => (arrive = () => resolve(named('Old')))))
  const early = gates.load()
  await waitOneTurn()
  demo.on(GATES, named('New'))
  await gates.reload()
  arrive()
  expect([(await early)[0]?.name, gates.getName(1)]).toEqual(['New', 'New'])
})
