import { h } from 'vue'
import { LANG } from '@/common/language/texts'
import EmptyState from '@/common/ui/EmptyState.vue'
import { loadViewLater } from '@/common/ui/later'
import type { ViewerTab } from '../viewer/ViewerTab'
import ObjWos from '../work-orders/ObjWos.vue'
import AssetInfo from './AssetInfo.vue'
import type { AssetViewController } from './AssetViewController'

const AssetPms = loadViewLater(() => import('./AssetPms.vue'))
const AssociateVendor = loadViewLater(() => import('../vendors/AssociateVendor.vue'))
const LogViewer = loadViewLater(() => import('../log-books/LogViewer.vue'))
const ReadingList = loadViewLater(() => import('../readings/ReadingList.vue'))
const ChildAsset = loadViewLater(() => import('./relations/ChildAsset.vue'))
const LifeCycle = loadViewLater(() => import('./life/LifeCycle.vue'))

export const ASSET_TABS: ViewerTab<AssetViewController>[] = [
  { key: 'info', label: LANG.INFO, kept: true, panel: (viewer) => h(AssetInfo, { viewer }) },
  {
    key: 'life',
    label: LANG.LIFE,
    panel: ({ asset, rights }) => h(LifeCycle, { uuid: asset.uuid, editable: rights.update }),
  },
  { key: 'pms', label: LANG.PMS, panel: ({ asset }) => h(AssetPms, { asset }) },
  { key: 'wos', label: LANG.WOS, panel: ({ asset }) => h(ObjWos, { formData: asset }) },
  { key: 'breakdown', label: LANG.BREAKDOWN, panel: ({ asset }) => h(ObjWos, { formData: asset, breakdown: true }) },
  { key: 'vendor', label: LANG.VENDOR, panel: ({ asset }) => h(AssociateVendor, { formData: asset }) },
  { key: 'child', label: LANG.CHILD, panel: ({ asset, rights }) => h(ChildAsset, { formData: asset, rights }) },
  // An asset has no parts of its own.
  { key: 'parts', label: LANG.PARTS, panel: () => h(EmptyState, { text: LANG.PARTS_ARE_ON_WORK_ORDERS }) },
  {
    key: 'log',
    label: LANG.LOG,
    panel: ({ asset, updateObject }) => h(LogViewer, { formData: asset, updateObject }),
  },
  { key: 'reading', label: LANG.READING, panel: ({ asset }) => h(ReadingList, { formData: asset }) },
]
