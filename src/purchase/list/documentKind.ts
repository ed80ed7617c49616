import type { ApiReply } from '@/common/http/reply'
import type { Column } from '@/common/ui/lists/Column'
import type { Paging } from '@/vantix/records/node'
import type { PagedListRow, HistoryEntry, StatusListRow, Status, StoredHead } from '../records/document'
import type { PurchaseRecord } from './purchaseRecord'

export type LoadPage = (paging: Paging) => Promise<ApiReply<PagedListRow[]>>

/** One object of this type describes purchase requests, and another one describes purchase orders. */
export interface DocumentKind {
  heading: string
  nameColumnLabel: string
  searchLabel: string
  columns: readonly Column<PurchaseRecord>[]
  /** Each line has a tax and a discount. */
  hasLineTaxes?: boolean
  getExpectedDate: (head: StoredHead) => string | undefined

  loadPage: LoadPage
  loadByStatus: (filter: { status: Status }) => Promise<ApiReply<StatusListRow[]>>
  /** Additional fields that are sent with a change of status and with a comment. */
  getExtraFields?: (record: PurchaseRecord) => object
  changeStatus: (body: StoredHead) => Promise<ApiReply>
  isStatusChanged: (reply: ApiReply) => boolean
  addComment: (body: StoredHead) => Promise<ApiReply>
  addHistory: (entry: HistoryEntry, uuid: string) => Promise<ApiReply>
}
