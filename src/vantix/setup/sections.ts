import { h, type Component, type VNode } from 'vue'
import { LANG } from '@/common/language/texts'
import { createLazyView } from '@/common/ui/later'
import { CATEGORY_KINDS, type CategoryType } from './categories/categoryKinds'
import ConstantList from './categories/ConstantList.vue'

interface Section {
  key: string
  label: string
  view: () => VNode
}

const ofCategories = (type: CategoryType): Section => ({
  key: `${type}-list`,
  label: CATEGORY_KINDS[type].label,
  view: () => h(ConstantList, { type }),
})

function section(key: string, label: string, loader: () => Promise<Component>): Section {
  const view = createLazyView(loader)
  return { key, label, view: () => h(view) }
}

export const SECTIONS = [
  ...(Object.keys(CATEGORY_KINDS) as CategoryType[]).map(ofCategories),
  section('checklist-list', LANG.CHECKLIST, () => import('./checklists/Checklists.vue')),
  section('escalation-list', LANG.ESCALATION, () => import('../escalations/Escalations.vue')),
  section('seq-config', LANG.SEQUENCE, () => import('../sequences/SequenceConfig.vue')),
  section('inventory-settings', LANG.INVENTORY_SETTINGS, () => import('./InventorySettings.vue')),
]
