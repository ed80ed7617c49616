// What the viewer's header offers. A new action is one more entry.
import { ExternalLink, Printer, Timer, Trash2, type IconNode } from 'lucide'
import { LANG } from '@/common/language/texts'
import { openWorkOrderPage, printWorkOrder } from '../pageLinks'
import type { WorkOrderViewController as Viewer } from '../WorkOrderViewController'

export interface Action {
  label: string
  icon: IconNode
  run: (viewer: Viewer) => unknown
  /** A few words beside the label on what was done with it. */
  summary?: (viewer: Viewer) => string | undefined
  isVisible?: (viewer: Viewer) => boolean
}

/** Below the title, for everybody. */
export const BAR_ACTIONS: Action[] = [
  {
    label: LANG.TIME_LOG,
    icon: Timer,
    run: ({ timeLog }) => timeLog.open(),
    summary: ({ timeLog }) => timeLog.timeSpentText,
  },
]

const hasNumber = ({ wo }: Viewer) => Boolean(wo['Sequence No'])

/** Behind "…": not for ground staff, and not in the phone app. */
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
