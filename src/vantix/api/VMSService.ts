import { get, createServiceFactory } from './createService'

const createVisitorService = createServiceFactory('VMS_URL')

export const VMSService = createVisitorService({
  getStaffCategories: get<{ id: number; name: string }[], { all: 0 | 1 }>('v1/society/{site}/allstaffcategory'),
})
