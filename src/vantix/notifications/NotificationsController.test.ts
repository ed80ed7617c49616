/*
 * Checks how the list of notifications grows page by page and recovers from a page that could not
 * be loaded.
 */
import { NO_REPLY } from '@demo/createDemoSite'
import { expect, test } from 'vitest'
import { demo, expectLogged, signIn, startController, getShownMessages } from '@/common/testing/harness'
import { NotificationsController } from './NotificationsController'

const LIST_ROUTE = 'GET main/getmynotifications'

test('each page is added at the end of the list, and a page that failed is requested again', async () => {
  signIn('groundstaff')
  const { pn } = await startController(new NotificationsController())

  expectLogged(/unreachable/)
  const restoreReply = demo.setReply(LIST_ROUTE, NO_REPLY)
  await pn.showMore()
  // The failure is kept as the reason in the list and not shown as a message, and the ten rows of
  // the first page remain.
  expect([pn.reason, getShownMessages()]).toEqual([expect.stringContaining("can't be reached"), []])
  expect(pn.rows).toHaveLength(10)

  restoreReply()
  await pn.showMore()
  await pn.showMore()
  // Page 2 appears twice, because the failed request must not advance the page number. Otherwise
  // its rows would be missing from the list.
  expect(demo.getRequests(LIST_ROUTE).map(({ query }) => query.page_no)).toEqual(['1', '2', '2', '3'])
  expect(pn.rows).toEqual(demo.site.notifications)
  expect(pn.hasMore, 'the service does not tell where the list ends').toBe(true)
})
