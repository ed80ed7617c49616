import type { SiteUuid } from '@/common/session/sessionRecord'
import type { Category, Change, Draft } from '@/vantix/records/node'
import { SITE_AND_USER_FIELDS } from './context'
import { get, createMaintenanceService, post, put } from './createService'

type SiteQuery = { site_uuid?: SiteUuid } | void
type LinkTo<Key extends string> = Record<Key | 'category_uuid', string>

const UPDATE_FIELDS = ['updated_by', 'site_uuid', 'site_id'] as const

const defineAddCall = (path: string) => post<Category, Draft<Category, 'Name'>>(path, 'created_by', ...UPDATE_FIELDS)
const defineUpdateCall = (path: string) => put<Category, Change<Category>>(path, ...UPDATE_FIELDS)

const fillMissingSite = (query: SiteQuery) => ({
  site_uuid: query?.site_uuid ?? SITE_AND_USER_FIELDS.site_uuid().site_uuid,
})

export const CategoryService = createMaintenanceService({
  /** Only the categories of assets. */
  getCategories: get<Category[]>('v3/category', 'site_uuid'),
  addCategory: defineAddCall('v3/category'),
  updateCategory: defineUpdateCall('v3/category'),

  getItemCategories: get<Category[], SiteQuery>('v3/category/item', fillMissingSite),
  addItemCategory: defineAddCall('v3/category/item'),

  getPPMCategories: get<Category[]>('v3/category/ppm', 'site_uuid'),
  addPPMCategory: defineAddCall('v3/category/ppm'),
  updatePPMCategory: defineUpdateCall('v3/category/ppm'),
  associateCategoryToPM: post<unknown, LinkTo<'pm_uuid'>>('v3/ppmcategory/assign/pm?site_uuid={site_uuid}'),
  associateCategoryToWO: post<unknown, LinkTo<'wo_uuid'>>('v3/ppmcategory/assign/wo?site_uuid={site_uuid}'),

  getComplianceCategories: get<Category[]>('v3/category/compliance', 'site_uuid'),
  addComplianceCategory: defineAddCall('v3/category/compliance'),
  updateComplianceCategory: defineUpdateCall('v3/category/compliance'),

  getAmcCategories: get<Category[]>('v3/category/contract', 'site_id'),
  addAmcCategory: defineAddCall('v3/category/contract'),
  updateAmcCategory: defineUpdateCall('v3/category/contract'),
})
