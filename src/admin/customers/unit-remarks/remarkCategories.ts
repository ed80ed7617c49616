import { DataService } from '@/common/http/DataService'
import { createLookUp } from '@/common/society/LookUpList'

/** A unit has at most one remark in each category. */
export const remarkCategories = createLookUp<{ id: number; name: string }>('unitRemarksCategory', () =>
  DataService.getRequest('allunitremarkscategories'),
)
