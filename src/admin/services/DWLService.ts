import { settings } from '@/common/settings'
import { getWithHeader, ownSite } from './AuthService'

/** The help desk's figures. */
export const DWLService = {
  getHelpDeskChart: (from: string, to: string, type?: string | number) =>
    getWithHeader(`${settings.SERVER_URL}kpi/getComplaintSummary`, {
      society_id: ownSite(),
      from,
      to,
      complaint_type: type || '',
    }),
}
