// The views and tabs of the screen for units. To add a view or a tab, add a line to one of these tables.
import type { Component } from 'vue'
import { LANG } from '@/common/language/texts'
import { createLazyView } from '@/common/ui/lazyView'

export type ViewName =
  'read' | 'details' | 'create' | 'update' | 'tenant' | 'import' | 'read-approval' | 'update-approval'

interface Section {
  label: string
  view: Component
}

const UnitForm = createLazyView(() => import('./form/UnitForm.vue'))

/** Each view gets the prop `screen`. The first view is the one that opens at the start. */
export const SCREEN_VIEWS: Record<ViewName, Section> = {
  read: { label: LANG.SEARCH_UNIT, view: createLazyView(() => import('./list/UnitList.vue')) },
  details: { label: LANG.UNIT_DETAILS, view: createLazyView(() => import('./unit/UnitView.vue')) },
  create: { label: LANG.ADD_NEW_UNIT, view: UnitForm },
  update: { label: LANG.UPDATE_UNIT_DETAIL, view: UnitForm },
  tenant: { label: LANG.TENANT_DETAILS, view: createLazyView(() => import('./tenant/TenantForm.vue')) },
  import: { label: LANG.IMPORT_UNIT, view: createLazyView(() => import('./tools/UnitImport.vue')) },
  'read-approval': { label: LANG.APPROVAL, view: createLazyView(() => import('./approvals/Approvals.vue')) },
  'update-approval': { label: LANG.UPDATE_RESIDENT_APPROVAL, view: UnitForm },
}

/** The tabs of a unit's page. Each gets the props `screen` and `unit`, and is created again for another unit. */
export const UNIT_TABS: readonly (Section & { key: string })[] = [
  { key: 'record', label: LANG.DETAILS, view: createLazyView(() => import('./unit/RecordTab.vue')) },
  { key: 'tenant', label: LANG.TENANT, view: createLazyView(() => import('./tenant/TenantTab.vue')) },
  { key: 'plans', label: LANG.BILL_PLANS, view: createLazyView(() => import('./plans/PlansTab.vue')) },
  { key: 'parking', label: LANG.PARKING, view: createLazyView(() => import('./unit/ParkingTab.vue')) },
  { key: 'remarks', label: LANG.REMARKS, view: createLazyView(() => import('./unit/RemarksTab.vue')) },
  { key: 'contacts', label: LANG.NOTIFICATIONS, view: createLazyView(() => import('./unit/ContactsTab.vue')) },
]
