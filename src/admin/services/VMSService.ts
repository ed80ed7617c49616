import { encodedPath } from '@/common/http/address'
import { RefusedError } from '@/common/http/reply'
import { settings } from '@/common/settings'
import { getWithHeader, getOwnSiteId } from './AuthService'

/** The figures of the gate: patrols, and the attendance of staff. */
export const VMSService = {
  async getPatrollingKpi(from: string, to: string) {
    // Without an address, the session would go to the host of the page.
    if (!settings.PATROL_KPI_URL) throw new RefusedError()
    return getWithHeader(`${settings.PATROL_KPI_URL}getPatrolling`, { from, to })
  },

  getAttendanceStatusChart: (from: string, to: string) =>
    getWithHeader(settings.VMS_URL + encodedPath`kpi/${getOwnSiteId()}/categoryattendance`, { from, to }),
}
