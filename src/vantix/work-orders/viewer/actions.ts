// The actions in the viewer's header. To add an action, add it to `BAR_ACTIONS` or `MENU_ACTIONS`.
import { ExternalLink, Printer, Timer, Trash2, type IconNode } from 'lucide'
import { LANG } from '@/common/language/texts'
import { openWorkOrderPage, printWorkOrder } from '../pageLinks'
import type { WorkOrderViewController as Viewer } from '../WorkOrderViewController'

export interface Action {
  label: string
  icon: IconNode
  run: (viewer: Viewer) => unknown
  /** A short text after the label, such as the time spent so far. */
  summary?: (viewer: Viewer) => string | undefined
  isVisible?: (viewer: Viewer) => boolean
}

/** Buttons below the title, for all users. */
export const BAR_ACTIONS: Action[] = [
  {
    label: LANG.TIME_LOG,
    icon: Timer,
    run: ({ timeLog }) => timeLog.open(),
    summary: ({ timeLog }) => timeLog.timeSpentText,
  },
]

const hasNumber = ({ wo }: Viewer) => Boolean(wo['Sequence No'])

/** Actions in the "…" menu. Ground staff and the phone app don't have this menu. */
export const MENU_ACTIONS: Action[] = [
  { label: LANG.OPEN_IN_NEW_WINDOW, icon: ExternalLink, run: ({ wo }) => openWorkOrderPage(wo), isVisible: hasNumber },
  { label: LANG.PRINT, icon: Printer, run: ({ wo }) => printWorkOrder(wo), isVisible: hasNumber },
  {
    label: LANG.DELETE,
    icon: Trash2,
    run: (viewer) => viewer.deleteWorkOrder(),
    isVisible: ({ rights }) => rights.delete,
  },
]
