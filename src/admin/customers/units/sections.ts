// What the screen is made of. A new subject is a line in one of these tables.
import { defineAsyncComponent as lazy, type Component } from 'vue'
import { LANG } from '@/common/language/texts'

export type ViewName =
  'read' | 'details' | 'create' | 'update' | 'tenant' | 'import' | 'read-approval' | 'update-approval'

interface Section {
  label: string
  view: Component
}

const UnitForm = lazy(() => import('./form/UnitForm.vue'))

/** Each is given the `screen`. The first is where it opens. */
export const SCREEN_VIEWS: Record<ViewName, Section> = {
  read: { label: LANG.SEARCH_UNIT, view: lazy(() => import('./list/UnitList.vue')) },
  details: { label: LANG.UNIT_DETAILS, view: lazy(() => import('./unit/UnitView.vue')) },
  create: { label: LANG.ADD_NEW_UNIT, view: UnitForm },
  update: { label: LANG.UPDATE_UNIT_DETAIL, view: UnitForm },
  tenant: { label: LANG.TENANT_DETAILS, view: lazy(() => import('./tenant/TenantForm.vue')) },
  import: { label: LANG.IMPORT_UNIT, view: lazy(() => import('./tools/UnitImport.vue')) },
  'read-approval': { label: LANG.APPROVAL, view: lazy(() => import('./approvals/Approvals.vue')) },
  'update-approval': { label: LANG.UPDATE_RESIDENT_APPROVAL, view: UnitForm },
}

/** The tabs of one unit. Each is given the `screen` and the `unit`, and is made anew for another unit. */
export const UNIT_TABS: readonly (Section & { key: string })[] = [
  { key: 'record', label: LANG.DETAILS, view: lazy(() => import('./unit/RecordTab.vue')) },
  { key: 'tenant', label: LANG.TENANT, view: lazy(() => import('./tenant/TenantTab.vue')) },
  { key: 'plans', label: LANG.BILL_PLANS, view: lazy(() => import('./plans/PlansTab.vue')) },
  { key: 'parking', label: LANG.PARKING, view: lazy(() => import('./unit/ParkingTab.vue')) },
  { key: 'remarks', label: LANG.REMARKS, view: lazy(() => import('./unit/RemarksTab.vue')) },
  { key: 'contacts', label: LANG.NOTIFICATIONS, view: lazy(() => import('./unit/ContactsTab.vue')) },
]
