import { Ban, History, MessageSquarePlus, MessagesSquare, type IconNode } from 'lucide'
import { LANG } from '@/common/language/texts'
import type { DocumentAction, RowAction } from './PurchaseListController'

export const createActionWithDialog = (label: string, icon: IconNode, action: DocumentAction): RowAction => ({
  label,
  icon,
  run: (list, record) => list.confirmAndPerform(action, record),
})

export const createCancelAction = (heading: string) =>
  createActionWithDialog(LANG.CANCEL, Ban, {
    heading,
    newStatus: 'CANCELLED',
    userIdField: 'cancelled_by',
    isDangerous: true,
  })

export const COMMENT_ACTION = createActionWithDialog(LANG.WRITE_COMMENT, MessageSquarePlus, {
  heading: LANG.COMMENT,
  userIdField: 'commented_by',
})

/** Every list offers these below its own actions. They only show data. */
export const VIEW_ACTIONS: RowAction[] = [
  { label: LANG.COMMENTS, icon: MessagesSquare, run: (list, record) => list.commentTl('comment', record) },
  { label: LANG.TIMELINE, icon: History, run: (list, record) => list.commentTl('tl', record) },
]
