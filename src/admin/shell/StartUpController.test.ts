import { refusal } from '@demo/core/route'
import { NO_REPLY } from '@demo/createDemoSite'
import { expect, onTestFinished, test, vi } from 'vitest'
import { setPageRequestSettings } from '@/common/http/request'
import { prefetchReplies } from '@/common/http/prefetch'
import { globalCons } from '@/common/society/globalCons'
import { demo, waitUntilSettled, signIn, waitOneTurn } from '@/common/testing/harness'
import { httpRequestInterceptor } from '../services/httpRequestInterceptor'
import { openShell } from '../testing/openScreen'
import { getStartRequestPaths } from './startRequests'

const LOOK_UPS = 'GET main/constantBySocietyAndUsers'

test.each<[string, Parameters<typeof demo.setReply>[1], string]>([
  [LOOK_UPS, NO_REPLY, 'data of the site'],
  [LOOK_UPS, refusal('Busy'), 'data of the site'],
  ['GET main/12/userbilltype', NO_REPLY, 'data of the site'],
  ['GET main/rights/all', refusal('Busy'), 'permissions'],
])(
  'if %s fails at the start, a message appears, and "Try Again" loads everything and restarts the screen',
  async (call, answer, expectedText) => {
    const restoreReply = demo.setReply(call, answer)
    const { startUp, navigation } = await openShell()
    expect([startUp.isReady, startUp.problemText]).toEqual([true, expect.stringContaining(expectedText)])

    restoreReply()
    const { screenKey } = navigation
    await startUp.retryStart()
    expect([startUp.isReady, startUp.problemText]).toEqual([true, undefined])
    expect(globalCons.users).not.toHaveLength(0)
    expect(navigation.screenKey).not.toBe(screenKey)
  },
)

test('if the start takes long, a message appears, and the person can try again', async () => {
  const { startUp } = await openShell()
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const restoreReply = demo.setReply(LOOK_UPS, () => new Promise(() => {}))
  void startUp.retryStart()
  await waitOneTurn()
  expect([startUp.isReady, startUp.problemText]).toEqual([false, undefined])
  await vi.advanceTimersByTimeAsync(10_000)
  expect([startUp.isReady, startUp.problemText]).toEqual([false, expect.stringContaining('longer')])

  restoreReply()
  await startUp.retryStart()
  expect([startUp.isReady, startUp.problemText]).toEqual([true, undefined])
})

test.each(['admin', 'resident'] as const)(
  'the prefetched requests for a %s are those that the start needs, and each reply is used once',
  async (as) => {
    const takeRequestPaths = () => demo.requests.splice(0).map(({ path }) => path)
    setPageRequestSettings(httpRequestInterceptor)
    prefetchReplies(getStartRequestPaths(signIn(as)))
    await waitUntilSettled()
    const prefetchedPaths = takeRequestPaths()

    const { startUp } = await openShell({ as })
    expect(takeRequestPaths().filter((path) => prefetchedPaths.includes(path))).toEqual([])
    expect(startUp.problemText).toBeUndefined()

    await startUp.retryStart()
    expect(takeRequestPaths().sort()).toEqual(prefetchedPaths.sort())
  },
)
