import { encodedPath } from '@/common/http/address'
import { UserFacingError } from '@/common/http/reply'
import { settings } from '@/common/settings'
import { requestWithSessionHeader, getOwnSiteId } from './AuthService'

export const VMSService = {
  async getPatrollingKpi(from: string, to: string) {
    // Without this address, the request and its session would go to the page's own host.
    if (!settings.PATROL_KPI_URL) throw new UserFacingError()
    return requestWithSessionHeader(`${settings.PATROL_KPI_URL}getPatrolling`, { from, to })
  },

  getAttendanceStatusChart: (from: string, to: string) =>
    requestWithSessionHeader(settings.VMS_URL + encodedPath`kpi/${getOwnSiteId()}/categoryattendance`, { from, to }),
}
