import { h } from 'vue'
import { LANG } from '@/common/language/texts'
import { LocationService } from '../api/LocationService'
import AssetList from '../assets/AssetList.vue'
import type { Location } from '../records/location'
import type { ViewerTab } from '../viewer/ViewerTab'
import ObjWos from '../work-orders/ObjWos.vue'

const config = { parent_type: 'LOCATION' } as const

export const LOCATION_TABS: ViewerTab<Location>[] = [
  {
    key: 'assets',
    label: LANG.ASSETS,
    panel: (place) => h(AssetList, { load: () => LocationService.getAssets(place) }),
  },
  { key: 'wos', label: LANG.WORK_ORDERS, panel: (formData) => h(ObjWos, { formData, config }) },
  { key: 'breakdowns', label: LANG.BREAKDOWNS, panel: (formData) => h(ObjWos, { formData, config, breakdown: true }) },
]
