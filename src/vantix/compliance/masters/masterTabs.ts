import { h } from 'vue'
import { LANG } from '@/common/language/texts'
import EmptyState from '@/common/ui/EmptyState.vue'
import LoadFailed from '@/common/ui/lists/LoadFailed.vue'
import AlertSettings from '@/vantix/renewables/AlertSettings.vue'
import LeadTime from '@/vantix/renewables/LeadTime.vue'
import type { ViewerTab } from '@/vantix/viewer/ViewerTab'
import ComplianceView from '../ComplianceView.vue'
import McHistory from './McHistory.vue'
import type { McViewerController } from './McViewerController'

function currentItem(viewer: McViewerController) {
  const { current, currentReason, edition, values, permissions, currentSaved, readCurrent, addItem } = viewer
  if (currentReason) return h(LoadFailed, { reason: currentReason, onRetry: readCurrent })
  if (!current) {
    const add = h('button', { type: 'button', disabled: !permissions.create, onClick: addItem }, LANG.ADD_COMPLIANCE)
    return h(EmptyState, { loading: current === undefined, text: LANG.NOPE_NOTHING }, () => add)
  }
  const hooks = { onSaved: currentSaved, onRenewed: readCurrent, onDeleted: readCurrent }
  return h(ComplianceView, { key: current.uuid, formData: current, edition, master: values, bare: true, ...hooks })
}

function config({ editor, permissions }: McViewerController) {
  const given = { editor, disabled: !permissions.update }
  return h('div', { class: 'stack tight' }, [h(LeadTime, given), h(AlertSettings, given)])
}

export const MASTER_TABS: ViewerTab<McViewerController>[] = [
  { key: 'current', label: LANG.CURRENT_TAB, kept: true, panel: currentItem },
  { key: 'config', label: LANG.CONFIG_TAB, panel: config },
  {
    key: 'history',
    label: LANG.HISTORY,
    panel: ({ history, openVersion }) => h(McHistory, { pages: history, onSelect: openVersion }),
  },
]
