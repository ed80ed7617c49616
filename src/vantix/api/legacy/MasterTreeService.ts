import { get, createMaintenanceService, post } from '../createService'

export const MasterTreeService = createMaintenanceService({
  getCategoriesTypeWise: get<unknown[], { type: string }>('v1/society/{site}/getcategorytypewise'),
  addCategory: post<unknown, object>('v1/society/{site}/addcategory'),
})
