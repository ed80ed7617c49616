import type { SiteUuid } from '@/common/session/sessionRecord'
import type { Category, Change, Draft } from '@/vantix/records/node'
import { CONTEXT } from './context'
import { get, maintenanceService, post, put } from './maintenanceService'

type OfSite = { site_uuid?: SiteUuid } | void
type LinkTo<Key extends string> = Record<Key | 'category_uuid', string>

const STAMPS = ['updated_by', 'site_uuid', 'site_id'] as const

const add = (path: string) => post<Category, Draft<Category, 'Name'>>(path, 'created_by', ...STAMPS)
const update = (path: string) => put<Category, Change<Category>>(path, ...STAMPS)

const orOwnSite = (given: OfSite) => ({ site_uuid: given?.site_uuid ?? CONTEXT.site_uuid().site_uuid })

export const CategoryService = maintenanceService({
  /** Those of assets. */
  getCategories: get<Category[]>('v3/category', 'site_uuid'),
  addCategory: add('v3/category'),
  updateCategory: update('v3/category'),

  getItemCategories: get<Category[], OfSite>('v3/category/item', orOwnSite),
  addItemCategory: add('v3/category/item'),

  getPPMCategories: get<Category[]>('v3/category/ppm', 'site_uuid'),
  addPPMCategory: add('v3/category/ppm'),
  updatePPMCategory: update('v3/category/ppm'),
  associateCategoryToPM: post<unknown, LinkTo<'pm_uuid'>>('v3/ppmcategory/assign/pm?site_uuid={site_uuid}'),
  associateCategoryToWO: post<unknown, LinkTo<'wo_uuid'>>('v3/ppmcategory/assign/wo?site_uuid={site_uuid}'),

  getComplianceCategories: get<Category[]>('v3/category/compliance', 'site_uuid'),
  addComplianceCategory: add('v3/category/compliance'),
  updateComplianceCategory: update('v3/category/compliance'),

  getAmcCategories: get<Category[]>('v3/category/contract', 'site_id'),
  addAmcCategory: add('v3/category/contract'),
  updateAmcCategory: update('v3/category/contract'),
})
