import { DataService } from '@/common/http/DataService'
import { lookUp } from '@/common/society/lookUp'

/** A unit has at most one remark under each. */
export const remarkCategories = lookUp<{ id: number; name: string }>('unitRemarksCategory', () =>
  DataService.getRequest('allunitremarkscategories'),
)
