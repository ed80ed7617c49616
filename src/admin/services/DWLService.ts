import { today } from '@/common/format/dates'
import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { orNone } from '@/common/http/reply'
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
  /** The service answers a day without such complaints with an error. */
  getTodaysComplaintByStatus: (status: string) =>
    orNone(DataService.getRequest(at`complaintByDateAndStatus/${today()}/${today()}/${status}`)),
}
