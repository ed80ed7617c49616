import { LANG } from '@/common/language/texts'
import { CategoryService } from '@/vantix/api/CategoryService'

/** Each kind has its own service calls. Other screens find the categories in `site`, under `cacheKey`. */
export const CATEGORY_KINDS = {
  category: {
    label: LANG.ASSET_CATEGORY,
    request: CategoryService.getCategories,
    add: CategoryService.addCategory,
    update: CategoryService.updateCategory,
    cacheKey: 'assetCategory',
  },
  'ppm-category': {
    label: LANG.PM_CATEGORY,
    request: CategoryService.getPPMCategories,
    add: CategoryService.addPPMCategory,
    update: CategoryService.updatePPMCategory,
    cacheKey: 'ppmCategory',
  },
  'compliance-category': {
    label: LANG.COMPLIANCE_CATEGORY,
    request: CategoryService.getComplianceCategories,
    add: CategoryService.addComplianceCategory,
    update: CategoryService.updateComplianceCategory,
    cacheKey: 'complianceCategory',
  },
  'amc-category': {
    label: LANG.CONTRACT_CATEGORY,
    request: CategoryService.getAmcCategories,
    add: CategoryService.addAmcCategory,
    update: CategoryService.updateAmcCategory,
    cacheKey: 'amcCategory',
  },
} as const

export type CategoryType = keyof typeof CATEGORY_KINDS
