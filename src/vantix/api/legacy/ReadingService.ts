import { createMaintenanceService, post } from '../createService'

export const ReadingService = createMaintenanceService({
  addReading: post<unknown, object>('v1/society/{site}/addassetreading'),
  updateReading: post<unknown, object>('v1/society/{site}/updateassetreading'),
})
