import { maintenanceService, post } from '../maintenanceService'

export const ReadingService = maintenanceService({
  addReading: post<unknown, object>('v1/society/{site}/addassetreading'),
  updateReading: post<unknown, object>('v1/society/{site}/updateassetreading'),
})
