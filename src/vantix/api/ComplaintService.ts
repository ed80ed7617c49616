import { get, createMainService } from './createService'

export const ComplaintService = createMainService({
  getCategories: get<{ id: number; name: string }[]>('getcomplaintcategory'),
})
