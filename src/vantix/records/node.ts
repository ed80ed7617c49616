import { isSameId } from '@/common/format/lookupMaps'
import type { SiteUuid } from '@/common/session/sessionRecord'

/** A record of the maintenance service. It also contains the values of its form, by field name. */
export interface PPMNode {
  _ID: number
  _LABELS: string[]
  uuid: string
  Name: string
  Description?: string
  /** The time in UTC. Use `parseServerTime` to read it. */
  created_at?: string
  updated_at?: string
  /** The id of the user. 0 or "SYSTEM" means that the service itself created the record. */
  created_by?: number | string
  updated_by?: number | string
  site_uuid?: SiteUuid
  /** The settings of this record's fields, by field id. The service may return them as JSON text. */
  _custom_field_config?: Record<string, FieldSettings> | string
  [field: string]: unknown
}

export interface FieldSettings {
  accessability?: 'Public' | 'Private'
  /** If set, the service calculates the value. `formula` refers to other fields in braces. */
  is_formula?: boolean
  formula?: string
}

/** Who can open the record by scanning its QR label, and which features they can use. */
export interface QrAccess {
  _access_config_accessibility?: 'private' | 'public'
  _access_config_allowed?: string[]
}

/** The service stores an empty list as an empty text. Some fields contain a single id instead of a list. */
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

export type WithUuid = { uuid: string }

/** A new record that is not saved yet. `RequiredKeys` are the fields that it must have. */
export type Draft<T, RequiredKeys extends keyof T = never> = Partial<T> & Required<Pick<T, RequiredKeys>>

/** Returns the values for a copy or a renewal, without the ids. With them, saving would overwrite the source. */
export function copyWithoutSystemFields<T extends PPMNode>(source: T): Draft<T, 'Name'> {
  const { _ID, _LABELS, uuid, created_at, updated_at, updated_by, ...values } = source
  return values as unknown as Draft<T, 'Name'>
}

/** The changed fields of a record. If a value is null, the service removes the field. */
export type Change<T> = WithUuid & { [Key in keyof T]?: T[Key] | null }

export const toNodeChoices = (records: readonly PPMNode[] = []) =>
  records.map(({ uuid, Name }) => ({ value: uuid, label: Name ?? '' }))

export type Category = PPMNode

export interface Paging {
  page_no: number
  per_page: number
}

/** `from` and `to` are days in the format "YYYY-MM-DD". In a few requests, they also contain a time. */
export interface Period {
  from: string
  to: string
}

/** The reply to a request that updates the status of a record. */
export interface UpdatedStatus {
  properties: { Status: string }
}
