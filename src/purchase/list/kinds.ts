// How requests differ from orders.
import type { ApiReply } from '@/common/http/reply'
import type { Column } from '@/common/ui/lists/Column'
import type { Paging } from '@/vantix/records/node'
import type { PagedListRow, HistoryEntry, StatusListRow, Status, StoredHead } from '../records/document'
import type { Entry } from './entry'

export type LoadPage = (paging: Paging) => Promise<ApiReply<PagedListRow[]>>

/** Requests, or orders. */
export interface DocumentKind {
  heading: string
  /** What its first column is called. */
  nameColumnLabel: string
  searchLabel: string
  columns: readonly Column<Entry>[]
  /** Its lines have a tax and a discount. */
  hasLineTaxes?: boolean
  getExpectedDate: (head: StoredHead) => string | undefined

  loadPage: LoadPage
  loadByStatus: (filter: { status: Status }) => Promise<ApiReply<StatusListRow[]>>
  /** What a change of status and a comment carry along beside the head. */
  getExtraFields?: (entry: Entry) => object
  changeStatus: (body: StoredHead) => Promise<ApiReply>
  isStatusChanged: (reply: ApiReply) => boolean
  addComment: (body: StoredHead) => Promise<ApiReply>
  addHistory: (entry: HistoryEntry, uuid: string) => Promise<ApiReply>
}
