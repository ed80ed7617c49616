// How requests differ from orders.
import type { ApiReply } from '@/common/http/reply'
import type { Column } from '@/common/ui/lists/Column'
import type { Paging } from '@/vantix/records/node'
import type { Bundle, HistoryEntry, Match, Status, StoredHead } from '../records/document'
import type { Entry } from './entry'

export type PageCall = (paging: Paging) => Promise<ApiReply<Bundle[]>>

/** Requests, or orders. */
export interface DocumentKind {
  heading: string
  /** What its first column is called. */
  noun: string
  search: string
  columns: readonly Column<Entry>[]
  /** Its lines have a tax and a discount. */
  taxed?: boolean
  expected: (head: StoredHead) => string | undefined

  all: PageCall
  byStatus: (filter: { status: Status }) => Promise<ApiReply<Match[]>>
  /** What a change of status and a comment carry along beside the head. */
  carried?: (entry: Entry) => object
  changeStatus: (body: StoredHead) => Promise<ApiReply>
  isChanged: (reply: ApiReply) => boolean
  addComment: (body: StoredHead) => Promise<ApiReply>
  addHistory: (entry: HistoryEntry, uuid: string) => Promise<ApiReply>
}
