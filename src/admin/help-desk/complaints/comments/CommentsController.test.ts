import { expect, test, vi } from 'vitest'
import { openShell } from '@/admin/testing/openScreen'
import { answerDialog, demo, startController, getShownMessages } from '@/common/testing/harness'
import { CommentsController } from './CommentsController'

test('a refused comment stays in the form; an accepted one increases the count, and its author can delete it while it is the first', async () => {
  await openShell({ as: 'groundstaff' })
  const updateCount = vi.fn()
  const controller = await startController(new CommentsController(84, { updateCount }))
  controller.remarks = 'On my way.'

  const stopRefusing = demo.setReply('POST main/addComment', { status: 'error' })
  await controller.addComment()
  expect([controller.remarks, getShownMessages()]).toEqual([
    'On my way.',
    ['error: Comment not added, Please try again!'],
  ])

  stopRefusing()
  await controller.addComment()
  expect(controller.remarks).toBe('')
  expect(controller.entries.map(({ author, deletable }) => [author, deletable])).toMatchObject([
    ['Ravi Kumar', true],
    ['Ravi Kumar', false],
    [expect.anything(), false],
  ])

  void controller.deleteComment(controller.entries[0]!)
  await answerDialog({})
  expect(controller.entries).toHaveLength(2)
  expect(updateCount.mock.calls).toEqual([[1], [-1]])
})

test("nobody can delete another person's comment", async () => {
  await openShell()
  const { entries } = await startController(new CommentsController(84, { updateCount() {} }))
  expect(entries[0]?.deletable).toBe(false)
})
