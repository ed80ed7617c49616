import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { createLookUp } from '@/common/society/lookUp'

export interface FlatCategory {
  id: number
  name: string
}

/** The kinds of unit that a society has, by which rates may differ. */
export const flatCategories = createLookUp<FlatCategory>('flatCategories', () =>
  DataService.getRequest('flatCategoryBySociety'),
)

/** Those that one cluster has. */
export const getClusterCategories = (cluster: number | string) =>
  createLookUp<FlatCategory>(`flatCategories ${cluster}`, () =>
    DataService.getRequest(encodedPath`flatCategoryByCluster/${cluster}`),
  )
