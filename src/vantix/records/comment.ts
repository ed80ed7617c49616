import type { StoredList } from './node'

/** "C" is a comment that a person wrote, "H" an entry in the history of the record. */
export type CommentTag = 'C' | 'H'

export interface PPMComment {
  id: number
  ref_uuid: string
  /** The kind of record that the comment belongs to: "WO" (work order), "PM" (maintenance plan), "ASSET" … */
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
  /** "array" means that `from` and `to` are lists of file addresses. */
  type?: string
}
