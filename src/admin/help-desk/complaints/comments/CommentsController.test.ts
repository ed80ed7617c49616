import { expect, test, vi } from 'vitest'
import { openShell } from '@/admin/testing/openScreen'
import { answerDialog, demo, startController, getShownMessages } from '@/common/testing/harness'
import { CommentsController } from './CommentsController'

test('a refused comment is kept; an accepted one is counted, and is the only one that its author can delete', async () => {
  await openShell({ as: 'groundstaff' })
  const counted = vi.fn()
  const thread = await startController(new CommentsController(84, { counted }))
  thread.remarks = 'On my way.'

  const mend = demo.on('POST main/addComment', { status: 'error' })
  await thread.addComment()
  expect([thread.remarks, getShownMessages()]).toEqual(['On my way.', ['error: Comment not added, Please try again!']])

  mend()
  await thread.addComment()
  expect(thread.remarks).toBe('')
  expect(thread.entries.map(({ author, deletable }) => [author, deletable])).toMatchObject([
    ['Ravi Kumar', true],
    ['Ravi Kumar', false],
    [expect.anything(), false],
  ])

  void thread.deleteComment(thread.entries[0]!)
  await answerDialog({})
  expect(thread.entries).toHaveLength(2)
  expect(counted.mock.calls).toEqual([[1], [-1]])
})

test("another's comment can't be deleted", async () => {
  await openShell()
  const { entries } = await startController(new CommentsController(84, { counted() {} }))
  expect(entries[0]?.deletable).toBe(false)
})
