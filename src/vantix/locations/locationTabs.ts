import { h } from 'vue'
import { LANG } from '@/common/language/texts'
import { createLazyView } from '@/common/ui/lazyView'
import type { Location } from '../records/location'
import type { ViewerTab } from '../viewer/ViewerTab'
import ObjWos from '../work-orders/ObjWos.vue'

const ObjAssets = createLazyView(() => import('../assets/relations/ObjAssets.vue'))

const config = { parent_type: 'LOCATION' } as const

export const LOCATION_TABS: ViewerTab<Location>[] = [
  { key: 'assets', label: LANG.ASSETS, renderPanel: (formData) => h(ObjAssets, { formData }) },
  { key: 'wos', label: LANG.WORK_ORDERS, renderPanel: (formData) => h(ObjWos, { formData, config }) },
  {
    key: 'breakdowns',
    label: LANG.BREAKDOWNS,
    renderPanel: (formData) => h(ObjWos, { formData, config, breakdown: true }),
  },
]
