import type { CustomRemark } from '@/admin/blocks/CustomRemarksController'
import { DataService } from '@/common/http/DataService'
import { lookUp } from '@/common/society/lookUp'

export const REMARK_TYPE = 'PAYMENT'

/** The society's ready-made remarks for a payment. */
export const paymentCustomRemarks = lookUp<CustomRemark>(
  'paymentCustomRemarks',
  () => DataService.getRequest('getcustomremark', { type: REMARK_TYPE }),
  { label: ({ remarks }) => remarks, mayEmpty: true },
)
