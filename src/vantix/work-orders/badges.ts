// The badges for a work order's status, type and priority. Statuses and priorities that a site has added have no
// translation and no colour.
// The badges are created by functions, because components would slow down a list with several badges in each row.
import { Bookmark, ChevronDown, ChevronsDown, ChevronsUp, ChevronUp, Equal, TriangleAlert, type IconNode } from 'lucide'
import { toSentence } from '@/common/format/wording'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import type { Tone } from '@/common/toast'
import { site } from '../frame/siteCaches'
import type { WorkOrder } from '../records/workOrder'

interface Badge {
  label: string
  tone?: Tone
  icon?: IconNode
}

const STATUS_BADGES = new Map<string, Badge>([
  ['OPEN', { label: LANG.WO_OPEN }],
  ['STARTED', { label: LANG.WO_STARTED, tone: 'warning' }],
  ['HOLD', { label: LANG.WO_HOLD, tone: 'warning' }],
  ['COMPLETED', { label: LANG.WO_COMPLETED, tone: 'success' }],
  ['CANCELLED', { label: LANG.WO_CANCELLED, tone: 'success' }],
])

const PRIORITY_BADGES = new Map<string, Badge>([
  ['Emergency', { label: LANG.PRIORITY_EMERGENCY, icon: ChevronsUp, tone: 'error' }],
  ['High', { label: LANG.HIGH, icon: ChevronUp, tone: 'warning' }],
  ['Normal', { label: LANG.NORMAL, icon: Equal }],
  ['Low', { label: LANG.LOW, icon: ChevronDown, tone: 'info' }],
  ['Lowest', { label: LANG.PRIORITY_LOWEST, icon: ChevronsDown, tone: 'info' }],
])

const TYPE_LABELS = new Map([
  ['PLANNED', LANG.WO_PLANNED],
  ['UNPLANNED', LANG.WO_UNPLANNED],
])

export const getStatusBadge = (status: string): Badge => STATUS_BADGES.get(status) ?? { label: status }

export const getPriorityBadge = (priority = ''): Badge => PRIORITY_BADGES.get(priority) ?? { label: priority }

export function getTypeBadge({ breakdown, Type = '' }: WorkOrder): Required<Badge> {
  if (breakdown) return { label: LANG.BREAKDOWN, icon: TriangleAlert, tone: 'error' }
  const label = insertValues(LANG.TYPED_WORK_ORDER, { type: TYPE_LABELS.get(Type) ?? Type })
  return { label, icon: Bookmark, tone: Type === 'UNPLANNED' ? 'error' : 'success' }
}

/**
 * Until the site's statuses are loaded, the usual ones are shown, so that the list needn't wait for them.
 * `counts` is null while the counts are loading, and undefined for a list without counts.
 */
export function getStatusChips(counts?: Record<string, number> | null) {
  const siteStatuses = Object.keys(site.PPMSTATUS)
  return (siteStatuses.length ? siteStatuses : [...STATUS_BADGES.keys()]).map((key) => ({
    key,
    ...(STATUS_BADGES.get(key) ?? { label: toSentence(key) }),
    count: counts && (counts[key] ?? 0),
  }))
}
