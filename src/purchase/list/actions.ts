import { Ban, History, MessageSquarePlus, MessagesSquare, type IconNode } from 'lucide'
import { LANG } from '@/common/language/texts'
import type { Action, RowAction } from './PurchaseListController'

export const createConfirmedAction = (label: string, icon: IconNode, action: Action): RowAction => ({
  label,
  icon,
  run: (list, entry) => list.confirm(action, entry),
})

export const createCancelAction = (heading: string) =>
  createConfirmedAction(LANG.CANCEL, Ban, { heading, to: 'CANCELLED', by: 'cancelled_by', danger: true })

export const COMMENT = createConfirmedAction(LANG.WRITE_COMMENT, MessageSquarePlus, {
  heading: LANG.COMMENT,
  by: 'commented_by',
})

/** What every list offers after its own actions. These change nothing. */
export const LOOKS: RowAction[] = [
  { label: LANG.COMMENTS, icon: MessagesSquare, run: (list, entry) => list.commentTl('comment', entry) },
  { label: LANG.TIMELINE, icon: History, run: (list, entry) => list.commentTl('tl', entry) },
]
