import { isSameId } from '@/common/format/lookupMaps'
import type { SiteUuid } from '@/common/session/sessionRecord'

/** A record of the maintenance service's graph. Besides its own keys it holds the fields of its form, by name. */
export interface PPMNode {
  _ID: number
  _LABELS: string[]
  uuid: string
  Name: string
  Description?: string
  /** UTC, as the service writes it: read it with `serverTime`. */
  created_at?: string
  updated_at?: string
  /** 0 or "SYSTEM" where the service itself acted. */
  created_by?: number | string
  updated_by?: number | string
  site_uuid?: SiteUuid
  /** A record's own settings by field id. May arrive as JSON text. */
  _custom_field_config?: Record<string, FieldSettings> | string
  [field: string]: unknown
}

export interface FieldSettings {
  accessability?: 'Public' | 'Private'
  /** The service computes the value, from a `formula` that names other fields in braces. */
  is_formula?: boolean
  formula?: string
}

/** What a record's QR label opens. */
export interface QrAccess {
  _access_config_accessibility?: 'private' | 'public'
  _access_config_allowed?: string[]
}

/** The graph stores no empty list: one that has lost its last entry is the empty text. Some hold a single id as it is. */
export type StoredList<T> = T[] | ''

export function parseStoredList<T>(stored: StoredList<T> | null | undefined): T[] {
  const isSingle = typeof stored === 'number' || (typeof stored === 'string' && stored)
  return Array.isArray(stored) ? stored : isSingle ? [stored as T] : []
}

export const toStoredList = <T>(list: T[]): StoredList<T> => (list.length ? list : '')

export const addId = (ids: StoredList<number> | undefined, id: number) =>
  parseStoredList(ids).some((one) => isSameId(one, id)) ? parseStoredList(ids) : [...parseStoredList(ids), id]

export const removeId = (ids: StoredList<number> | undefined, id: number) =>
  toStoredList(parseStoredList(ids).filter((one) => !isSameId(one, id)))

export type ByUuid = { uuid: string }

/** A record that is not stored yet, with the keys that it must have. */
export type Draft<T, Needed extends keyof T = never> = Partial<T> & Required<Pick<T, Needed>>

/**
 * What a copy or a renewal takes over from its source. The ids are left out, or saving it would overwrite the source.
 */
export function removeIdentity<T extends PPMNode>(source: T): Draft<T, 'Name'> {
  const { _ID, _LABELS, uuid, created_at, updated_at, updated_by, ...values } = source
  return values as unknown as Draft<T, 'Name'>
}

/** An update: the service merges it into the record, and removes the keys that are null. */
export type Change<T> = ByUuid & { [Key in keyof T]?: T[Key] | null }

/** Records as the choices of a select. */
export const toNodeChoices = (records: readonly PPMNode[] = []) =>
  records.map(({ uuid, Name }) => ({ value: uuid, label: Name ?? '' }))

export type Category = PPMNode

export interface Paging {
  page_no: number
  per_page: number
}

/** Two days as "YYYY-MM-DD", unless a call says otherwise. */
export interface Period {
  from: string
  to: string
}

/** What the service answers when it has judged a record's status anew. */
export interface Rejudged {
  properties: { Status: string }
}
