import { h, type Component, type VNode } from 'vue'
import { LANG } from '@/common/language/texts'
import { createLazyView } from '@/common/ui/lazyView'
import { CATEGORY_KINDS, type CategoryType } from './categories/categoryKinds'
import ConstantList from './categories/ConstantList.vue'

interface SetupSection {
  key: string
  label: string
  view: () => VNode
}

const createCategorySection = (type: CategoryType): SetupSection => ({
  key: `${type}-list`,
  label: CATEGORY_KINDS[type].label,
  view: () => h(ConstantList, { type }),
})

function createSection(key: string, label: string, loadView: () => Promise<Component>): SetupSection {
  const view = createLazyView(loadView)
  return { key, label, view: () => h(view) }
}

export const SECTIONS = [
  ...(Object.keys(CATEGORY_KINDS) as CategoryType[]).map(createCategorySection),
  createSection('checklist-list', LANG.CHECKLIST, () => import('./checklists/Checklists.vue')),
  createSection('escalation-list', LANG.ESCALATION, () => import('../escalations/Escalations.vue')),
  createSection('seq-config', LANG.SEQUENCE, () => import('../sequences/SequenceConfig.vue')),
  createSection('inventory-settings', LANG.INVENTORY_SETTINGS, () => import('./InventorySettings.vue')),
]
