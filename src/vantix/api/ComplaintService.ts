import { get, createMainService } from './maintenanceService'

export const ComplaintService = createMainService({
  getCategories: get<{ id: number; name: string }[]>('getcomplaintcategory'),
})
