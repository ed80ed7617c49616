import type { CustomRemark } from '@/admin/blocks/CustomRemarksController'
import { DataService } from '@/common/http/DataService'
import { createLookUp } from '@/common/society/LookUpList'

export const REMARK_TYPE = 'PAYMENT'

export const paymentCustomRemarks = createLookUp<CustomRemark>(
  'paymentCustomRemarks',
  () => DataService.getRequest('getcustomremark', { type: REMARK_TYPE }),
  { getLabel: ({ remarks }) => remarks, canBecomeEmpty: true },
)
