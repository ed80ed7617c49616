import type { Vendor } from '@/vantix/records/asset'
import type {
  PagedListRow,
  HistoryEntry,
  StatusListRow,
  PurchaseComment,
  StoredHead,
  StoredLine,
} from '../records/document'

/** A purchase request or a purchase order in a list. */
export interface PurchaseRecord {
  head: StoredHead
  vendor?: Vendor
  requesterId?: number
  /** Undefined in a list that is filtered by status, until the person opens the row or uses one of its actions. */
  details?: Details
}

interface Details {
  lines: StoredLine[]
  history: HistoryEntry[]
  comments: PurchaseComment[]
}

export type DetailedRecord = Required<Pick<PurchaseRecord, 'details'>> & PurchaseRecord

export function toDetailedRecords(row: PagedListRow): DetailedRecord[] {
  const head = row.request ?? row.order
  if (!head) return []
  return [
    {
      head: { ...head, Status: row.status?.Status ?? head.Status },
      vendor: row.vendor,
      requesterId: row.requested_user?.user_id,
      details: { lines: row.items ?? [], history: row.history ?? [], comments: row.comment ?? [] },
    },
  ]
}

export function toRecordsWithoutDetails({ request, order, vendor, employee }: StatusListRow): PurchaseRecord[] {
  const head = request ?? order
  return head ? [{ head, vendor: vendor?.[0], requesterId: employee?.[0]?.user_id }] : []
}

/** For example "#PRQ-0007 - Pump spares". */
export const formatRecordName = ({ head }: PurchaseRecord) =>
  [head['Sequence No'] && `#${head['Sequence No']}`, head.Title].filter(Boolean).join(' - ')

export const getLastUpdate = ({ details }: PurchaseRecord) => details?.history[0]?.created_at
