import { expect, test } from 'vitest'
import { openShell } from '@/admin/testing/openScreen'
import { answerDialog, demo, waitUntilSettled, getTopmostDialogProps } from '@/common/testing/harness'

const markedRead = () => demo.getRequests('PUT main/notice/markread').map(({ query }) => query.id)

test('the last unread notice pops up first, and after a dismissal the remaining ones stay unread', async () => {
  const { notices, session } = await openShell({ as: 'resident' })
  session.update({ last_login: null })
  void notices.getResidentUnreadNotice()
  await waitUntilSettled()
  expect(getTopmostDialogProps()).toMatchObject({ notice: { id: 6 }, showMarkAllRead: true })
  await answerDialog({ allRead: false })
  expect(getTopmostDialogProps()).toMatchObject({ notice: { id: 5 }, showMarkAllRead: false })
  await answerDialog()
  expect([getTopmostDialogProps(), markedRead()]).toEqual([undefined, ['6']])
})

test.each([
  [{ date: '2021-01-01 00:00:00' }, ['6', '5']],
  [null, ['6', '5', '4']],
])('"mark all" marks the notices since the last sign-in (%j) as read', async (last_login, ids) => {
  demo.site.society.notices[3]!.created_at = '2020-01-01 00:00:00'
  const { notices, session } = await openShell({ as: 'resident' })
  session.update({ last_login })
  void notices.getResidentUnreadNotice()
  await answerDialog({ allRead: true })
  expect([getTopmostDialogProps(), markedRead()]).toEqual([undefined, ids])
})
