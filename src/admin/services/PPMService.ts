import { DataService } from '@/common/http/DataService'

export const PPMService = {
  getTaskCount: () => DataService.getPPMRequest(`v1/${DataService.addSociety('dashboard')}`),
}
