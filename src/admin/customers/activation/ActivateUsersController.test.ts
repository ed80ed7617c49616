import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { demo, told } from '@/common/testing/harness'
import { ActivateUsersController } from './ActivateUsersController'

test('passwords go only to the rows that the filter shows, and the same search is loaded again', async () => {
  const screen = await openScreen(ActivateUsersController)
  await screen.searchItems('Like', ['E1'])
  screen.checkAll()
  screen.nonActive = true
  await screen.sendActivation()
  const body = { ids: ['300', '302', '303'], owner: '1', tenant: '0' }
  expect(demo.sent('POST main/sendPasswordToUsers')).toMatchObject([{ body }])
  expect(told().join()).toContain('E1-103: the password has been sent.')
  expect(screen.table.matching.map(({ activated }) => activated)).toEqual(['1', '1', '1', '1', '1'])
  expect(screen.table.picked).toEqual([])
})
