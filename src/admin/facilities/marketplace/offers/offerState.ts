import { compareDate } from '@/common/format/calendarDays'
import { LANG } from '@/common/language/texts'
import type { Tone } from '@/common/toast'
import type { Offer } from '../market'

export function getOfferStatusBadge({ block_by, publish_to }: Offer): { text: string; tone?: Tone } {
  if (block_by) return { text: LANG.BLOCKED, tone: 'error' }
  if (!publish_to) return { text: LANG.NOT_PUBLISHED, tone: 'info' }
  return compareDate(publish_to, new Date()) < 0
    ? { text: LANG.STATUS_EXPIRED, tone: 'warning' }
    : { text: LANG.PUBLISHED, tone: 'success' }
}
