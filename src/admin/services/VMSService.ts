import { at } from '@/common/http/address'
import { Refused } from '@/common/http/reply'
import { settings } from '@/common/settings'
import { getWithHeader, ownSite } from './AuthService'

/** The figures of the gate: patrols, and the attendance of staff. */
export const VMSService = {
  async getPatrollingKpi(from: string, to: string) {
    // Without an address, the session would go to the host of the page.
    if (!settings.PATROL_KPI_URL) throw new Refused()
    return getWithHeader(`${settings.PATROL_KPI_URL}getPatrolling`, { from, to })
  },

  getAttendanceStatusChart: (from: string, to: string) =>
    getWithHeader(settings.VMS_URL + at`kpi/${ownSite()}/categoryattendance`, { from, to }),
}
