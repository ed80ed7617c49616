import { get, mainService } from './maintenanceService'

export const ComplaintService = mainService({
  getCategories: get<Record<string, unknown>[]>('getcomplaintcategory'),
})
