import { today } from '@/common/format/dates'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { replaceErrorByEmptyList } from '@/common/http/reply'
import { settings } from '@/common/settings'
import { requestWithSessionHeader, getOwnSiteId } from './AuthService'

/** The help desk's figures. */
export const DWLService = {
  getHelpDeskChart: (from: string, to: string, type?: string | number) =>
    requestWithSessionHeader(`${settings.SERVER_URL}kpi/getComplaintSummary`, {
      society_id: getOwnSiteId(),
      from,
      to,
      complaint_type: type || '',
    }),
  /** If there are no such complaints today, the service returns an error. */
  getTodaysComplaintByStatus: (status: string) =>
    replaceErrorByEmptyList(
      DataService.getRequest(encodedPath`complaintByDateAndStatus/${today()}/${today()}/${status}`),
    ),
}
