import { refusal, success } from '@demo/core/route'
import { NO_REPLY } from '@demo/createDemoSite'
import { beforeEach, expect, test } from 'vitest'
import { computed } from 'vue'
import { DataService } from '../http/DataService'
import { endSession } from '../session/session'
import { demo, signIn, waitOneTurn } from '../testing/harness'
import { createLookUp } from './LookUpList'

const GATES = 'GET main/gates'
const gates = createLookUp('gates', () => DataService.getRequest('gates'))
const createReply = (name: string) => success([{ id: 1, name }])

beforeEach(() => void signIn('admin'))

test('all callers share one request, until the list is reloaded or another account signs in', async () => {
  const shownName = computed(() => gates.getName('1'))
  expect(shownName.value).toBe('')
  demo.setReply(GATES, createReply('North'))
  await Promise.all([gates.load(), gates.load()])
  await gates.load()
  expect([shownName.value, demo.requests.length]).toEqual(['North', 1])

  demo.setReply(GATES, createReply('South'))
  await gates.reload()
  expect([shownName.value, gates.choices]).toEqual(['South', [{ value: 1, label: 'South' }]])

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
] as const)(
  'after %s, the list keeps its old rows, and the next load sends a new request',
  async (_, reply, failure) => {
    demo.setReply(GATES, createReply('North'))
    await gates.load()
    demo.setReply(GATES, reply)
    await gates.reload()
    expect([gates.failure, gates.loading, gates.getName(1)]).toEqual([failure, false, 'North'])
    await expect(gates.load()).rejects.toThrow()

    demo.setReply(GATES, createReply('South'))
    expect([await gates.load(), gates.failure]).toEqual([[{ id: 1, name: 'South' }], undefined])
  },
)

test('a silent refresh does not show that it is loading, and keeps the old rows if it fails', async () => {
  demo.setReply(GATES, createReply('North'))
  await gates.load()
  demo.setReply(GATES, NO_REPLY)
  await gates.reloadInBackground()
  expect([gates.failure, gates.getName(1)]).toEqual([undefined, 'North'])
  demo.setReply(GATES, createReply('South'))
  const pendingRefresh = gates.reloadInBackground()
  expect([gates.loading, gates.getName(1)]).toEqual([false, 'North'])
  await pendingRefresh
  expect([gates.getName(1), (await gates.load())[0]?.name]).toEqual(['South', 'South'])

  const restoreReply = demo.setReply(GATES, NO_REPLY)
  await gates.reload()
  restoreReply()
  demo.setReply(GATES, createReply('West'))
  await gates.reloadInBackground()
  expect([gates.failure, gates.getName(1)], 'after an evening without a network').toEqual([undefined, 'West'])
})

test('a slow load that began before a reload does not bring back the old rows', async () => {
  let sendReply = () => {}
  demo.setReply(GATES, () => new Promise((resolve) => (sendReply = () => resolve(createReply('Old')))))
  const slowLoad = gates.load()
  await waitOneTurn()
  demo.setReply(GATES, createReply('New'))
  await gates.reload()
  sendReply()
  expect([(await slowLoad)[0]?.name, gates.getName(1)]).toEqual(['New', 'New'])
})

test('a refresh that overtakes a slow reload ends the loading, and the old reply is ignored', async () => {
  demo.setReply(GATES, createReply('North'))
  await gates.load()
  let sendReply = () => {}
  demo.setReply(GATES, () => new Promise((resolve) => (sendReply = () => resolve(createReply('Old')))))
  const slowReload = gates.reload()
  await waitOneTurn()
  demo.setReply(GATES, createReply('New'))
  await gates.reloadInBackground()
  sendReply()
  await slowReload
  expect([gates.loading, gates.getName(1)]).toEqual([false, 'New'])
})
