import { get, serviceAt } from './maintenanceService'

const visitorService = serviceAt('VMS_URL')

export const VMSService = visitorService({
  getStaffCategories: get<Record<string, unknown>[], { all: 0 | 1 }>('v1/society/{site}/allstaffcategory'),
})
