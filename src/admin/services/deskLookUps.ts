// The lists that the help desk sets up and the register of ground staff chooses from.
import { DataService } from '@/common/http/DataService'
import { createLookUp } from '@/common/society/lookUp'

export const natures = createLookUp('complaintNatures', () => DataService.getRequest('complaintTypeList'))
export const staffTypes = createLookUp('staffTypes', () => DataService.getRequest('getStaffTypeList'))
