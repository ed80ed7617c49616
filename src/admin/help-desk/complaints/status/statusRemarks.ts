import type { CustomRemark } from '@/admin/blocks/CustomRemarksController'
import { DataService } from '@/common/http/DataService'
import { createLookUp } from '@/common/society/LookUpList'

export const REMARK_TYPE = 'COMPLAINT-STATUS'

/** The society's predefined remarks for a change of status. */
export const cStatuses = createLookUp<CustomRemark>(
  'cStatuses',
  () => DataService.getRequest('getcustomremark', { type: REMARK_TYPE }),
  { getLabel: ({ remarks }) => remarks, canBecomeEmpty: true },
)
