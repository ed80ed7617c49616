import type { Vendor } from '@/vantix/records/asset'
import type {
  PagedListRow,
  HistoryEntry,
  StatusListRow,
  PurchaseComment,
  StoredHead,
  StoredLine,
} from '../records/document'

/** A request or an order in a list. */
export interface Entry {
  head: StoredHead
  vendor?: Vendor
  requesteeId?: number
  /** In a list that is filtered by status, undefined until the person opens the row or uses one of its actions. */
  details?: Details
}

interface Details {
  lines: StoredLine[]
  history: HistoryEntry[]
  comments: PurchaseComment[]
}

export type WholeEntry = Required<Pick<Entry, 'details'>> & Entry

/** Returns an empty array if the row contains neither a request nor an order. */
export function toWholeEntries(row: PagedListRow): WholeEntry[] {
  const head = row.request ?? row.order
  if (!head) return []
  return [
    {
      head: { ...head, Status: row.status?.Status ?? head.Status },
      vendor: row.vendor,
      requesteeId: row.requested_user?.user_id,
      details: { lines: row.items ?? [], history: row.history ?? [], comments: row.comment ?? [] },
    },
  ]
}

export function toEntries({ request, order, vendor, employee }: StatusListRow): Entry[] {
  const head = request ?? order
  return head ? [{ head, vendor: vendor?.[0], requesteeId: employee?.[0]?.user_id }] : []
}

/** For example "#PRQ-0007 - Pump spares". */
export const getEntryName = ({ head }: Entry) =>
  [head['Sequence No'] && `#${head['Sequence No']}`, head.Title].filter(Boolean).join(' - ')

export const getLastUpdate = ({ details }: Entry) => details?.history[0]?.created_at
