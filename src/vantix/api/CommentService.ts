import type { CommentTag, PPMComment } from '@/vantix/records/comment'
import type { Paging } from '@/vantix/records/node'
import { deleteCall, get, maintenanceService, post, put } from './maintenanceService'
import { only, whenSet } from './shapes'

export interface CommentQuery extends Partial<Paging> {
  ref_uuid: string
  type: string
  order?: 'asc' | 'desc'
  /** Empty for both kinds. */
  tag?: CommentTag | ''
}

function newestFive({ order = 'desc', page_no = 1, per_page = 5, ...query }: CommentQuery) {
  return { ...query, order, page_no, per_page }
}

export const CommentService = maintenanceService({
  get: get<PPMComment[], CommentQuery>('v3/comments', newestFive, whenSet('tag')),
  create: post<PPMComment, Pick<PPMComment, 'ref_uuid' | 'type' | 'comment' | 'tag' | 'data'>>('v3/comment'),
  update: put<PPMComment, Pick<PPMComment, 'id' | 'comment' | 'data'>>('v3/comment', only('id', 'comment', 'data')),
  delete: deleteCall<unknown, { id: number }>('v3/comment', only('id')),
  deleteMany: deleteCall<unknown, object>('v3/comments'),
})
