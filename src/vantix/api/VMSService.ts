import { get, serviceAt } from './maintenanceService'

const visitorService = serviceAt('VMS_URL')

export const VMSService = visitorService({
  getStaffCategories: get<{ id: number; name: string }[], { all: 0 | 1 }>('v1/society/{site}/allstaffcategory'),
})
