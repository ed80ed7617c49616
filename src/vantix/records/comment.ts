import type { StoredList } from './node'

/** "C" is what a person wrote, "H" an entry of the record's history. */
export type CommentTag = 'C' | 'H'

export interface PPMComment {
  id: number
  ref_uuid: string
  /** The kind of record that it belongs to: "WO", "ASSET", "LOCATION", "PM" … */
  type: string
  comment: string
  tag: CommentTag
  data?: { attachments?: StoredList<string>; history?: HistoryChange[] } | null
  created_by: number | string
  created_at: string
}

export interface HistoryChange {
  name: string
  tag?: string
  from?: unknown
  to?: unknown
  /** "array": `from` and `to` are lists of file addresses. */
  type?: string
}
