import { formatServerTime } from '@/common/format/dates'
import { parseJsonList } from '@/common/format/decoded'
import { LANG } from '@/common/language/texts'
import type { Tone } from '@/common/toast'
import { dateColumn, type Column } from '@/common/ui/lists/Column'

/** A campaign's head entry, or the entry of one of its recipients. */
export interface Campaign {
  id: number
  /** 0 on the head entry; on a recipient's, the id of the head. */
  ref_id?: number | string
  status?: string
  subject?: string
  message?: string
  /** The recipient's number or address. */
  to?: string
  tag?: string
  created_at?: string
  /** A list, as JSON text. */
  file_urls?: unknown
  data?: unknown
  /** What the carrier answered. */
  dump?: unknown
}

export const STATUSES: Record<string, { label: string; tone: Tone } | undefined> = {
  INIT: { label: LANG.IN_PROGRESS, tone: 'warning' },
  SENT: { label: LANG.SENT, tone: 'info' },
  DELIVERED: { label: LANG.DELIVERED, tone: 'success' },
  FAILED: { label: LANG.FAILED, tone: 'error' },
}

export const headIdOf = ({ id, ref_id }: Campaign) => Number(ref_id) || id

export const filesOf = ({ file_urls }: Campaign) => parseJsonList(file_urls).map(String)

/** An SMS in plain words. One that was written in a rich editor is stored with its markup. */
export function textOf({ message }: Campaign): string {
  if (!message || !/<[a-z][^>]*>/i.test(message)) return message ?? ''
  const inLines = message.replace(/<(br|\/p|\/div|\/li)\b/gi, '\n$&')
  return new DOMParser().parseFromString(inLines, 'text/html').body.textContent.trim()
}

export const STATUS_COLUMN: Column<Campaign> = {
  key: 'status',
  label: LANG.STATUS,
  text: ({ status = '' }) => STATUSES[status]?.label ?? status ?? '',
  tone: ({ status = '' }) => STATUSES[status]?.tone,
}

export const DATE_COLUMN: Column<Campaign> = dateColumn('created_at', LANG.DATE, formatServerTime)
