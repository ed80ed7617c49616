import { LANG } from '@/common/language/texts'
import { CategoryService } from '@/vantix/api/CategoryService'

/** Each kind has calls of its own. `cache` is where the page's other screens find it. */
export const CATEGORY_KINDS = {
  category: {
    label: LANG.ASSET_CATEGORY,
    list: CategoryService.getCategories,
    add: CategoryService.addCategory,
    update: CategoryService.updateCategory,
    cache: 'assetCategory',
  },
  'ppm-category': {
    label: LANG.PM_CATEGORY,
    list: CategoryService.getPPMCategories,
    add: CategoryService.addPPMCategory,
    update: CategoryService.updatePPMCategory,
    cache: 'ppmCategory',
  },
  'compliance-category': {
    label: LANG.COMPLIANCE_CATEGORY,
    list: CategoryService.getComplianceCategories,
    add: CategoryService.addComplianceCategory,
    update: CategoryService.updateComplianceCategory,
    cache: 'complianceCategory',
  },
  'amc-category': {
    label: LANG.CONTRACT_CATEGORY,
    list: CategoryService.getAmcCategories,
    add: CategoryService.addAmcCategory,
    update: CategoryService.updateAmcCategory,
    cache: 'amcCategory',
  },
} as const

export type CategoryType = keyof typeof CATEGORY_KINDS
