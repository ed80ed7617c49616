import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { answerDialog, demo, started } from '@/common/testing/harness'
import { CommentService } from '../api/CommentService'
import { onSite } from '../api/testing/onSite'
import { CommentsController } from './CommentsController'

async function open() {
  onSite('admin')
  const refUuid = demo.site.graph.named('ASSET', 'Fire pump').uuid
  const thread = await started(new CommentsController({ refUuid, type: 'ASSET' }))
  return { refUuid, thread, pages: thread.pages }
}

test('the thread grows by five, and a filter starts it again', async () => {
  const { thread, pages, refUuid } = await open()
  await CommentService.create({ ref_uuid: refUuid, type: 'ASSET', tag: 'C', comment: 'By a colleague meanwhile' })
  await thread.loadMore()
  expect([pages.rows.length, pages.hasMore]).toEqual([7, false])

  await thread.showTag('')
  const query = { ref_uuid: refUuid, type: 'ASSET', order: 'desc', page_no: '1', per_page: '5' }
  expect(demo.sent('GET ppm/v3/comments').map((call) => call.query)).toEqual([
    { ...query, tag: 'C' },
    { ...query, tag: 'C', page_no: '2' },
    query,
  ])
})

test('a new comment is sent once, joins at the newest end, and the next page is the first again', async () => {
  const { thread, pages, refUuid } = await open()
  await thread.switchOrder()
  await thread.create()
  thread.draft.attachments = ['/demo/files/a.png']
  await Promise.all([thread.create(), thread.create()])

  const data = { attachments: ['/demo/files/a.png'] }
  expect(demo.bodies('POST ppm/v3/comment')).toEqual([
    { ref_uuid: refUuid, type: 'ASSET', tag: 'C', comment: '', data },
  ])
  expect(pages.rows.at(-1)).toMatchObject({ data })
  expect(thread.draft).toEqual({ comment: '', attachments: [] })

  await thread.loadMore()
  expect([pages.page, pages.rows.length]).toEqual([1, 5])
})

test('an edit shows only once it is accepted, and a refusal keeps what was typed', async () => {
  const { thread, pages } = await open()
  const { id, comment } = pages.rows[0]!
  thread.edit(pages.rows[0]!)
  Object.assign(thread.edits[id]!, { comment: 'Still dry.', attachments: '' })

  const mend = demo.on('PUT ppm/v3/comment', refusal('No.'))
  await thread.update(id)
  expect([pages.rows[0]!.comment, thread.edits[id]?.comment]).toEqual([comment, 'Still dry.'])

  mend()
  await thread.update(id)
  expect(pages.rows[0]).toMatchObject({ id, comment: 'Still dry.', data: { attachments: '' } })
  expect(thread.edits).toEqual({})
})

test('a comment leaves the thread only when the service has deleted it', async () => {
  const { thread, pages } = await open()
  const first = pages.rows[0]!
  const mend = demo.on('DELETE ppm/v3/comment', refusal('No.'))
  await Promise.all([thread.delete(first), answerDialog({})])
  expect(pages.rows).toContainEqual(first)

  mend()
  await Promise.all([thread.delete(first), answerDialog({})])
  expect(pages.rows).not.toContainEqual(first)
})
