import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { lookUp } from '@/common/society/lookUp'

export interface FlatCategory {
  id: number
  name: string
}

/** The kinds of unit that a society has, by which rates may differ. */
export const flatCategories = lookUp<FlatCategory>('flatCategories', () =>
  DataService.getRequest('flatCategoryBySociety'),
)

/** Those that one cluster has. */
export const categoriesOfCluster = (cluster: number | string) =>
  lookUp<FlatCategory>(`flatCategories ${cluster}`, () => DataService.getRequest(at`flatCategoryByCluster/${cluster}`))
