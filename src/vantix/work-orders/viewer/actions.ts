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
  shown?: (viewer: Viewer) => boolean
}

/** Below the title, for everybody. */
export const ACTION_BAR: Action[] = [
  { label: LANG.TIME_LOG, icon: Timer, run: ({ timeLog }) => timeLog.open(), summary: ({ timeLog }) => timeLog.spent },
]

const isNumbered = ({ wo }: Viewer) => Boolean(wo['Sequence No'])

/** Behind "…": not for ground staff, and not in the phone app. */
export const MENU: Action[] = [
  { label: LANG.OPEN_IN_NEW_WINDOW, icon: ExternalLink, run: ({ wo }) => openWorkOrderPage(wo), shown: isNumbered },
  { label: LANG.PRINT, icon: Printer, run: ({ wo }) => printWorkOrder(wo), shown: isNumbered },
  { label: LANG.DELETE, icon: Trash2, run: (viewer) => viewer.deleteWorkOrder(), shown: ({ rights }) => rights.delete },
]
