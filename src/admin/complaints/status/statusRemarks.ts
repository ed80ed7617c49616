import { DataService } from '@/common/http/DataService'
import { lookUp } from '@/common/society/lookUp'

export interface CustomRemark {
  id: number
  remarks: string
}

export const REMARK_TYPE = 'COMPLAINT-STATUS'

/** The society's predefined remarks for a change of status. */
export const cStatuses = lookUp<CustomRemark>(
  'cStatuses',
  () => DataService.getRequest('getcustomremark', { type: REMARK_TYPE }),
  { label: ({ remarks }) => remarks },
)
