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

function renderCurrentItem(viewer: McViewerController) {
  const {
    currentItem: current,
    currentItemFailureReason,
    currentItemReloadCount,
    values,
    permissions,
    onCurrentItemSaved,
    loadCurrentItem,
    addItem,
  } = viewer
  if (currentItemFailureReason) return h(LoadFailed, { reason: currentItemFailureReason, onRetry: loadCurrentItem })
  if (!current) {
    const add = h('button', { type: 'button', disabled: !permissions.create, onClick: addItem }, LANG.ADD_COMPLIANCE)
    return h(EmptyState, { loading: current === undefined, text: LANG.NOPE_NOTHING }, () => add)
  }
  const hooks = { onSaved: onCurrentItemSaved, onRenewed: loadCurrentItem, onDeleted: loadCurrentItem }
  return h(ComplianceView, {
    key: current.uuid,
    formData: current,
    version: currentItemReloadCount,
    master: values,
    embedded: true,
    ...hooks,
  })
}

function renderLeadTimeAndAlerts({ editor, permissions }: McViewerController) {
  const settingsProps = { editor, disabled: !permissions.update }
  return h('div', { class: 'stack tight' }, [h(LeadTime, settingsProps), h(AlertSettings, settingsProps)])
}

export const MASTER_TABS: ViewerTab<McViewerController>[] = [
  { key: 'current', label: LANG.CURRENT_TAB, staysMounted: true, renderPanel: renderCurrentItem },
  { key: 'config', label: LANG.CONFIG_TAB, renderPanel: renderLeadTimeAndAlerts },
  {
    key: 'history',
    label: LANG.HISTORY,
    renderPanel: ({ history, openComplianceDialog }) =>
      h(McHistory, { pages: history, onSelect: openComplianceDialog }),
  },
]
