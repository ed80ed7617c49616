import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { answerDialog, demo, startController } from '@/common/testing/harness'
import { CommentService } from '../api/CommentService'
import { signInOnSite } from '../api/testing/signInOnSite'
import { CommentsController } from './CommentsController'

async function openThread() {
  signInOnSite('admin')
  const refUuid = demo.site.graph.getByName('ASSET', 'Fire pump').uuid
  const thread = await startController(new CommentsController({ refUuid, type: 'ASSET' }))
  return { refUuid, thread, pages: thread.pages }
}

test('loads five comments at a time, and starts at the first page again after a filter was chosen', async () => {
  const { thread, pages, refUuid } = await openThread()
  await CommentService.create({ ref_uuid: refUuid, type: 'ASSET', tag: 'C', comment: 'By a colleague meanwhile' })
  await thread.loadMore()
  expect([pages.rows.length, pages.hasMore]).toEqual([7, false])

  await thread.filterByTag('')
  const query = { ref_uuid: refUuid, type: 'ASSET', order: 'desc', page_no: '1', per_page: '5' }
  expect(demo.getRequests('GET ppm/v3/comments').map((call) => call.query)).toEqual([
    { ...query, tag: 'C' },
    { ...query, tag: 'C', page_no: '2' },
    query,
  ])
})

test('sends a new comment once, shows it beside the newest one, and then loads the first page again', async () => {
  const { thread, pages, refUuid } = await openThread()
  await thread.reverseOrder()
  await thread.create()
  thread.draft.attachments = ['/demo/files/a.png']
  await Promise.all([thread.create(), thread.create()])

  const data = { attachments: ['/demo/files/a.png'] }
  expect(demo.getBodies('POST ppm/v3/comment')).toEqual([
    { ref_uuid: refUuid, type: 'ASSET', tag: 'C', comment: '', data },
  ])
  expect(pages.rows.at(-1)).toMatchObject({ data })
  expect(thread.draft).toEqual({ comment: '', attachments: [] })

  await thread.loadMore()
  expect([pages.page, pages.rows.length]).toEqual([1, 5])
})

test('shows an edited comment only when the service has accepted it, and keeps the text after a refusal', async () => {
  const { thread, pages } = await openThread()
  const { id, comment } = pages.rows[0]!
  thread.edit(pages.rows[0]!)
  Object.assign(thread.edits[id]!, { comment: 'Still dry.', attachments: '' })

  const restoreReply = demo.setReply('PUT ppm/v3/comment', refusal('No.'))
  await thread.update(id)
  expect([pages.rows[0]!.comment, thread.edits[id]?.comment]).toEqual([comment, 'Still dry.'])

  restoreReply()
  await thread.update(id)
  expect(pages.rows[0]).toMatchObject({ id, comment: 'Still dry.', data: { attachments: '' } })
  expect(thread.edits).toEqual({})
})

test('removes a comment only when the service has deleted it', async () => {
  const { thread, pages } = await openThread()
  const first = pages.rows[0]!
  const restoreReply = demo.setReply('DELETE ppm/v3/comment', refusal('No.'))
  await Promise.all([thread.delete(first), answerDialog({})])
  expect(pages.rows).toContainEqual(first)

  restoreReply()
  await Promise.all([thread.delete(first), answerDialog({})])
  expect(pages.rows).not.toContainEqual(first)
})
