import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { createLookUp } from '@/common/society/LookUpList'

export interface FlatCategory {
  id: number
  name: string
}

/** The society's unit categories. A charge can have a different price for each category. */
export const flatCategories = createLookUp<FlatCategory>('flatCategories', () =>
  DataService.getRequest('flatCategoryBySociety'),
)

export const createClusterCategoryLookUp = (cluster: number | string) =>
  createLookUp<FlatCategory>(`flatCategories ${cluster}`, () =>
    DataService.getRequest(encodedPath`flatCategoryByCluster/${cluster}`),
  )
