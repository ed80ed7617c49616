import { get, mainService } from './maintenanceService'

export const ComplaintService = mainService({
  getCategories: get<{ id: number; name: string }[]>('getcomplaintcategory'),
})
