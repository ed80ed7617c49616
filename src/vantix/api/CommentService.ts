import type { CommentTag, PPMComment } from '@/vantix/records/comment'
import type { Paging } from '@/vantix/records/node'
import { deleteCall, get, createMaintenanceService, post, put } from './createService'
import { pickFields, omitIfEmpty } from './inputSteps'

export interface CommentQuery extends Partial<Paging> {
  ref_uuid: string
  type: string
  order?: 'asc' | 'desc'
  /** An empty text requests both comments and history entries. */
  tag?: CommentTag | ''
}

function addPageDefaults({ order = 'desc', page_no = 1, per_page = 5, ...query }: CommentQuery) {
  return { ...query, order, page_no, per_page }
}

export const CommentService = createMaintenanceService({
  get: get<PPMComment[], CommentQuery>('v3/comments', addPageDefaults, omitIfEmpty('tag')),
  create: post<PPMComment, Pick<PPMComment, 'ref_uuid' | 'type' | 'comment' | 'tag' | 'data'>>('v3/comment'),
  update: put<PPMComment, Pick<PPMComment, 'id' | 'comment' | 'data'>>(
    'v3/comment',
    pickFields('id', 'comment', 'data'),
  ),
  delete: deleteCall<unknown, { id: number }>('v3/comment', pickFields('id')),
  deleteMany: deleteCall<unknown, object>('v3/comments'),
})
