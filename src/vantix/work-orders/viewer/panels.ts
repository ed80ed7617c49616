// The panels of the work order viewer, in their order. Their components get the viewer's controller from `useViewer`.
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
  isVisible?: (viewer: Viewer) => unknown
}

export const MAIN_COLUMN: Panel[] = [
  {
    key: 'description',
    view: () =>
      h(NoteInput, {
        field: 'Description',
        label: LANG.DESCRIPTION,
        placeholder: LANG.ADD_A_DESCRIPTION,
        readonly: !useViewer().canEditTexts,
      }),
    isVisible: (viewer) => viewer.canEditTexts || viewer.wo.Description,
  },
  { key: 'log books', view: LogBooksPanel, isVisible: (viewer) => viewer.logBooks.requiredIds.length },
  {
    key: 'delay',
    heading: LANG.DELAY_REASON,
    view: () =>
      h(NoteInput, { field: 'flag_delay_reason', label: LANG.DELAY_REASON, placeholder: LANG.ADD_A_DELAY_REASON }),
    isVisible: (viewer) => viewer.restriction?.enable,
  },
  { key: 'instructions', view: InstructionsPanel },
  { key: 'completion', view: CompletionPanel, isVisible: (viewer) => viewer.rights.update },
  { key: 'parts', view: () => h(ProcurementLists, { procurement: useViewer().procurement }) },
  { key: 'comments', view: () => h(Comments, { refUuid: useViewer().props.formData.uuid, type: 'WO' }) },
]

/** The panels beside the main column. Ground staff don't see them. */
export const DETAILS_COLUMN: Panel[] = [
  { key: 'escalations', view: EscalationsPanel, isVisible: (viewer) => viewer.wo._escalatables },
  { key: 'details', view: DetailsPanel },
  { key: 'custom fields', view: CustomFieldsPanel },
  { key: 'history', view: HistoryPanel, isVisible: () => site.loaded },
]
