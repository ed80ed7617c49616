// The lists that the help desk sets up and the register of ground staff chooses from.
import { DataService } from '@/common/http/DataService'
import { lookUp } from '@/common/society/lookUp'

export const natures = lookUp('complaintNatures', () => DataService.getRequest('complaintTypeList'))
export const staffTypes = lookUp('staffTypes', () => DataService.getRequest('getStaffTypeList'))
