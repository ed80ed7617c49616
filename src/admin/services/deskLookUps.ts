// Look-ups that the help desk and the list of technicians share.
import { DataService } from '@/common/http/DataService'
import { createLookUp } from '@/common/society/LookUpList'

export const natures = createLookUp('complaintNatures', () => DataService.getRequest('complaintTypeList'))
export const staffTypes = createLookUp('staffTypes', () => DataService.getRequest('getStaffTypeList'))
