import { get, createMaintenanceService, post } from '../createService'

export const ConstantService = createMaintenanceService({
  getAllConstant: get<unknown[]>('v1/society/{site}/constants?get_all'),
  getConstantByType: get<unknown[], { key: string }>('v1/society/{site}/constants'),
  addConstant: post<unknown, object>('v1/society/{site}/addconstant'),
  updateConstant: post<unknown, object>('v1/society/{site}/updateconstant'),
})
