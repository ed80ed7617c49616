import { formatServerTime } from '@/common/format/dates'
import { parseJsonList } from '@/common/format/parseJson'
import { LANG } from '@/common/language/texts'
import type { Tone } from '@/common/toast'
import { dateColumn, type Column } from '@/common/ui/lists/Column'

/** A campaign has one main entry, and one entry for each recipient. */
export interface CampaignEntry {
  id: number
  /** 0 on the main entry. On a recipient's entry, the id of the main entry. */
  ref_id?: number | string
  status?: string
  subject?: string
  message?: string
  /** The recipient's phone number or e-mail address. */
  to?: string
  tag?: string
  created_at?: string
  /** A list, as JSON text. */
  file_urls?: unknown
  data?: unknown
  /** The response of the provider that delivers the message. */
  dump?: unknown
}

export const MESSAGE_STATUSES: Record<string, { label: string; tone: Tone } | undefined> = {
  INIT: { label: LANG.IN_PROGRESS, tone: 'warning' },
  SENT: { label: LANG.SENT, tone: 'info' },
  DELIVERED: { label: LANG.DELIVERED, tone: 'success' },
  FAILED: { label: LANG.FAILED, tone: 'error' },
}

export const getCampaignId = ({ id, ref_id }: CampaignEntry) => Number(ref_id) || id

export const getFileAddresses = ({ file_urls }: CampaignEntry) => parseJsonList(file_urls).map(String)

/** The text of an SMS without HTML. An SMS that was written in a formatting editor is stored as HTML. */
export function getPlainText({ message }: CampaignEntry): string {
  if (!message || !/<[a-z][^>]*>/i.test(message)) return message ?? ''
  const markupWithBreaks = message.replace(/<(br|\/p|\/div|\/li)\b/gi, '\n$&')
  return new DOMParser().parseFromString(markupWithBreaks, 'text/html').body.textContent.trim()
}

export const STATUS_COLUMN: Column<CampaignEntry> = {
  key: 'status',
  label: LANG.STATUS,
  text: ({ status = '' }) => MESSAGE_STATUSES[status]?.label ?? status ?? '',
  tone: ({ status = '' }) => MESSAGE_STATUSES[status]?.tone,
}

export const DATE_COLUMN: Column<CampaignEntry> = dateColumn('created_at', LANG.DATE, formatServerTime)
