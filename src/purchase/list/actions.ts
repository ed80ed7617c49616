import { Ban, MessageSquarePlus, type IconNode } from 'lucide'
import { LANG } from '@/common/language/texts'
import type { Action, RowAction } from './PurchaseListController'

export const asking = (label: string, icon: IconNode, action: Action): RowAction => ({
  label,
  icon,
  run: (list, entry) => list.confirm(action, entry),
})

export const cancelling = (heading: string) =>
  asking(LANG.CANCEL, Ban, { heading, to: 'CANCELLED', by: 'cancelled_by', danger: true })

export const COMMENT = asking(LANG.COMMENT, MessageSquarePlus, { heading: LANG.COMMENT, by: 'commented_by' })
