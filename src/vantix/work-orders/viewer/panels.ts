// The viewer's table of contents. A new panel is one more entry, and finds its viewer with `useViewer`.
import { h, type Component } from 'vue'
import { LANG } from '@/common/language/texts'
import { site } from '@/vantix/frame/siteCaches'
import ProcurementLists from '@/vantix/parts/ProcurementLists.vue'
import Comments from '@/vantix/viewer/Comments.vue'
import type { WorkOrderViewController as Viewer } from '../WorkOrderViewController'
import CompletionPanel from './CompletionPanel.vue'
import CustomFieldsPanel from './CustomFieldsPanel.vue'
import DetailsPanel from './DetailsPanel.vue'
import EscalationsPanel from './EscalationsPanel.vue'
import HistoryPanel from './HistoryPanel.vue'
import InstructionsPanel from './InstructionsPanel.vue'
import LogBooksPanel from './LogBooksPanel.vue'
import NoteInput from './NoteInput.vue'
import { useViewer } from './useViewer'

export interface Panel {
  key: string
  heading?: string
  view: Component
  shown?: (viewer: Viewer) => unknown
}

export const MAIN_COLUMN: Panel[] = [
  {
    key: 'description',
    view: () =>
      h(NoteInput, {
        of: 'Description',
        label: LANG.DESCRIPTION,
        placeholder: LANG.ADD_A_DESCRIPTION,
        readonly: !useViewer().mayRename,
      }),
    shown: (viewer) => viewer.mayRename || viewer.wo.Description,
  },
  { key: 'log books', view: LogBooksPanel, shown: (viewer) => viewer.logBooks.ids.length },
  {
    key: 'delay',
    heading: LANG.DELAY_REASON,
    view: () =>
      h(NoteInput, { of: 'flag_delay_reason', label: LANG.DELAY_REASON, placeholder: LANG.ADD_A_DELAY_REASON }),
    shown: (viewer) => viewer.restriction?.enable,
  },
  { key: 'instructions', view: InstructionsPanel },
  { key: 'completion', view: CompletionPanel, shown: (viewer) => viewer.rights.update },
  { key: 'parts', view: () => h(ProcurementLists, { procurement: useViewer().procurement }) },
  { key: 'comments', view: () => h(Comments, { refUuid: useViewer().props.formData.uuid, type: 'WO' }) },
]

/** Ground staff do not see this column. */
export const DETAILS_COLUMN: Panel[] = [
  { key: 'escalations', view: EscalationsPanel, shown: (viewer) => viewer.wo._escalatables },
  { key: 'details', view: DetailsPanel },
  { key: 'custom fields', view: CustomFieldsPanel },
  { key: 'history', view: HistoryPanel, shown: () => site.loaded },
]
