import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { demo, waitUntilSettled, getShownMessages } from '@/common/testing/harness'
import { ActivateUsersController } from './ActivateUsersController'

test('passwords are sent only to the rows that the filter shows, and then the same search is repeated', async () => {
  const screen = await openScreen(ActivateUsersController)
  const { table } = screen.users
  await screen.searchItems('Like', ['E1-'])
  table.picked = table.matchingRows
  screen.nonActive = true
  const releaseReply = demo.holdReplies('POST main/sendPasswordToUsers')
  const sending = screen.sendActivation()
  await expect.poll(() => demo.getRequests('POST main/sendPasswordToUsers')).toHaveLength(1)
  screen.nonActive = false
  table.picked = table.matchingRows.filter(({ id }) => id === 301)
  releaseReply()
  await waitUntilSettled(await sending)
  const body = { ids: ['300', '302', '303'], owner: '1', tenant: '0' }
  expect(demo.getRequests('POST main/sendPasswordToUsers')).toMatchObject([{ body }])
  expect(getShownMessages().join()).toContain('E1-103: the password has been sent.')
  expect(table.matchingRows.map(({ activated }) => activated)).toEqual(['1', '1', '1', '1', '1'])
  // This user was ticked while the request was pending.
  expect(table.picked.map(({ id }) => id)).toEqual([301])
})
