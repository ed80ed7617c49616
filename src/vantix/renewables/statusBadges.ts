import { LANG } from '@/common/language/texts'
import type { Tone } from '@/common/toast'

const STATUS_BADGES = new Map<string, { label: string; tone?: Tone }>([
  ['ALL', { label: LANG.ALL }],
  ['ACTIVE', { label: LANG.ACTIVE, tone: 'success' }],
  ['OPEN', { label: LANG.OPEN, tone: 'warning' }],
  ['COMPLETED', { label: LANG.STATUS_COMPLETED, tone: 'success' }],
  ['EXPIRED', { label: LANG.STATUS_EXPIRED, tone: 'error' }],
  ['CANCELLED', { label: LANG.CANCELLED }],
])

export const getStatusBadge = (status: string) => STATUS_BADGES.get(status) ?? { label: status }
