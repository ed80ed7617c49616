import { h } from 'vue'
import { LANG } from '@/common/language/texts'
import EmptyState from '@/common/ui/EmptyState.vue'
import { createLazyView } from '@/common/ui/lazyView'
import type { ViewerTab } from '../viewer/ViewerTab'
import ObjWos from '../work-orders/ObjWos.vue'
import AssetInfo from './AssetInfo.vue'
import type { AssetViewController } from './AssetViewController'

const AssetPms = createLazyView(() => import('./AssetPms.vue'))
const AssociateVendor = createLazyView(() => import('../vendors/AssociateVendor.vue'))
const LogViewer = createLazyView(() => import('../log-books/LogViewer.vue'))
const ReadingList = createLazyView(() => import('../readings/ReadingList.vue'))
const ChildAsset = createLazyView(() => import('./relations/ChildAsset.vue'))
const LifeCycle = createLazyView(() => import('./life/LifeCycle.vue'))

export const ASSET_TABS: ViewerTab<AssetViewController>[] = [
  { key: 'info', label: LANG.INFO, staysMounted: true, renderPanel: (viewer) => h(AssetInfo, { viewer }) },
  {
    key: 'life',
    label: LANG.LIFE,
    renderPanel: ({ asset, rights }) => h(LifeCycle, { uuid: asset.uuid, editable: rights.update }),
  },
  { key: 'pms', label: LANG.PMS, renderPanel: ({ asset }) => h(AssetPms, { asset }) },
  { key: 'wos', label: LANG.WOS, renderPanel: ({ asset }) => h(ObjWos, { formData: asset }) },
  {
    key: 'breakdown',
    label: LANG.BREAKDOWN,
    renderPanel: ({ asset }) => h(ObjWos, { formData: asset, breakdown: true }),
  },
  { key: 'vendor', label: LANG.VENDOR, renderPanel: ({ asset }) => h(AssociateVendor, { formData: asset }) },
  { key: 'child', label: LANG.CHILD, renderPanel: ({ asset, rights }) => h(ChildAsset, { formData: asset, rights }) },
  { key: 'parts', label: LANG.PARTS, renderPanel: () => h(EmptyState, { text: LANG.PARTS_ARE_ON_WORK_ORDERS }) },
  {
    key: 'log',
    label: LANG.LOG,
    renderPanel: ({ asset, updateObject }) => h(LogViewer, { formData: asset, updateObject }),
  },
  { key: 'reading', label: LANG.READING, renderPanel: ({ asset }) => h(ReadingList, { formData: asset }) },
]
