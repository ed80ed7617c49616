import { refusal } from '@demo/core/route'
import { NO_REPLY } from '@demo/createDemoSite'
import { expect, onTestFinished, test, vi } from 'vitest'
import { setPageRequestSettings } from '@/common/http/request'
import { prefetchReplies } from '@/common/http/sendAhead'
import { globalCons } from '@/common/society/globalCons'
import { demo, waitUntilSettled, signIn, waitOneTurn } from '@/common/testing/harness'
import { httpRequestInterceptor } from '../services/httpRequestInterceptor'
import { openShell } from '../testing/openScreen'
import { getStartRequests } from './startReads'

const LOOK_UPS = 'GET main/constantBySocietyAndUsers'

test.each<[string, Parameters<typeof demo.on>[1], string]>([
  [LOOK_UPS, NO_REPLY, "site's data"],
  [LOOK_UPS, refusal('Busy'), "site's data"],
  ['GET main/12/userbilltype', NO_REPLY, "site's data"],
  ['GET main/rights/all', refusal('Busy'), 'rights'],
])('a start without %s says so, and "Try Again" mends it and starts the screen afresh', async (call, answer, words) => {
  const mend = demo.on(call, answer)
  const { startUp, navigation } = await openShell()
  expect([startUp.ready, startUp.problem]).toEqual([true, expect.stringContaining(words)])

  mend()
  const { screenKey } = navigation
  await startUp.tryAgain()
  expect([startUp.ready, startUp.problem]).toEqual([true, undefined])
  expect(globalCons.users).not.toHaveLength(0)
  expect(navigation.screenKey).not.toBe(screenKey)
})

test('a start that hangs says so, and does not hold up the next try', async () => {
  const { startUp } = await openShell()
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const mend = demo.on(LOOK_UPS, () => new Promise(() => {}))
  void startUp.tryAgain()
  await waitOneTurn()
  expect([startUp.ready, startUp.problem]).toEqual([false, undefined])
  await vi.advanceTimersByTimeAsync(10_000)
  expect([startUp.ready, startUp.problem]).toEqual([false, expect.stringContaining('longer')])

  mend()
  await startUp.tryAgain()
  expect([startUp.ready, startUp.problem]).toEqual([true, undefined])
})

test.each(['admin', 'resident'] as const)(
  'what is sent ahead for a %s is just what the start needs, and is used once',
  async (as) => {
    const paths = () => demo.requests.splice(0).map(({ path }) => path)
    setPageRequestSettings(httpRequestInterceptor)
    prefetchReplies(getStartRequests(signIn(as)))
    await waitUntilSettled()
    const ahead = paths()

    const { startUp } = await openShell({ as })
    expect(paths().filter((path) => ahead.includes(path))).toEqual([])
    expect(startUp.problem).toBeUndefined()

    await startUp.tryAgain()
    expect(paths().sort()).toEqual(ahead.sort())
  },
)
