import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { today } from '@/common/format/dates'
import { answerDialog, getShownMessages } from '@/common/testing/harness'
import { AdminEventController } from './AdminEventController'

test('a search by date needs both dates, and a new event appears in the list', async () => {
  const screen = await openScreen(AdminEventController)
  await screen.searchItems('Date', [today()])
  expect(getShownMessages()).toEqual(['warning: Please enter valid inputs !'])
  void screen.addEvent()
  await answerDialog({ title: 'Quiz', fromDate: today(), fromTime: '12:00' })
  expect(screen.events.rows.at(-1)!.title).toBe('Quiz')
  await screen.searchItems('Flat', ['A-101', 0])
  expect(screen.events.rows).toMatchObject([{ title: 'Birthday party' }])
})
