import { h } from 'vue'
import { LANG } from '@/common/language/texts'
import EmptyState from '@/common/ui/EmptyState.vue'
import AssetTabView from '../assets/relations/AssetTabView.vue'
import Invoices from '../invoices/Invoices.vue'
import { COMMON, FORM_TYPE } from '../records/constants'
import RecordInfo from '../viewer/RecordInfo.vue'
import type { ViewerTab } from '../viewer/ViewerTab'
import VendorLocations from './VendorLocations.vue'
import type { VendorViewController } from './VendorViewController'

const renderVendorInfo = ({ vendor, rights, hasUnsavedEdits, updateVendor }: VendorViewController) =>
  h(RecordInfo, {
    formData: vendor,
    type: FORM_TYPE.VENDOR,
    // Without the right to update, `create` must be false too, because either right enables the inputs of `RecordInfo`.
    permissions: { ...rights, create: rights.create && rights.update },
    showSaveButton: hasUnsavedEdits,
    onUpdateObject: updateVendor,
  })

const VENDOR_TABS: ViewerTab<VendorViewController>[] = [
  { key: 'info', label: LANG.INFO, staysMounted: true, renderPanel: renderVendorInfo },
  { key: 'tasks', label: LANG.SHARED_TASKS, renderPanel: () => h(EmptyState, { text: LANG.NO_DATA_FOUND_YET }) },
  { key: 'assets', label: LANG.ASSETS, renderPanel: ({ vendor }) => h(AssetTabView, { formData: vendor }) },
  { key: 'invoices', label: LANG.INVOICES, renderPanel: ({ vendor }) => h(Invoices, { vendorUuid: vendor.uuid }) },
  {
    key: 'locations',
    label: LANG.VENDOR_LOCATIONS,
    renderPanel: ({ vendor }) => h(VendorLocations, { uuid: vendor.uuid }),
  },
]

/** Leaves out the tabs for assets and invoices in apps that don't load the asset form, such as the stock app. */
export const getVendorTabs = () =>
  VENDOR_TABS.filter(({ key }) => COMMON.FORM_TYPES.includes(FORM_TYPE.ASSET) || !['assets', 'invoices'].includes(key))
