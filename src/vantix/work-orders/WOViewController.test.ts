import { expect, onTestFinished, test, vi } from 'vitest'
import { openSiteAs, getStoredWorkOrder } from './testing/openSiteAs'
import { WOViewController } from './WOViewController'

test.each([true, false])(
  'the page finds its work order by number, and prints once if requested: %s',
  async (prints) => {
    await openSiteAs('admin')
    const { uuid, 'Sequence No': number } = getStoredWorkOrder('Test the fire alarm')
    const print = (window.print = vi.fn())
    vi.useFakeTimers({ shouldAdvanceTime: true })
    onTestFinished(() => void vi.useRealTimers())

    const page = new WOViewController(number, prints)
    await page.start()
    expect(page.foundWorkOrders.value).toMatchObject([{ uuid }])
    await vi.advanceTimersByTimeAsync(3500)
    expect(print).not.toHaveBeenCalled()
    await vi.advanceTimersByTimeAsync(10_000)
    expect(print).toHaveBeenCalledTimes(Number(prints))
  },
)
