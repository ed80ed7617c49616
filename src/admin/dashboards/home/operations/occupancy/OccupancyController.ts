import { getOwnSiteId } from '@/admin/services/AuthService'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { openWithSession } from '@/common/http/openWithSession'
import { containsList, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { settings } from '@/common/settings'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { popupMsg } from '@/common/ui/messages'

/** The stored HTML of dashboards passes values of all these types. They are sent unchanged. */
export type FilterValue = string | number | boolean

export interface Occupant {
  flat_no?: string
  name?: string
  phone_no?: string
  email?: string
  alt_name?: string
  alt_phone_no?: string
  alt_email?: string
}

type Filter = Record<
  'tenant' | 'email' | 'phone' | 'tenantEmail' | 'tenantPhone' | 'lastLoggedin' | 'vacant',
  FilterValue
>

const createOccupancyQuery = ({ tenant, email, phone, tenantEmail, tenantPhone, lastLoggedin, vacant }: Filter) => ({
  ...{ tenant, email, phone, tenantEmail, tenantPhone, lastLoggedin },
  isVacant: vacant,
})

/** Lists units by occupancy (owner, tenant or vacant) or by missing contact details. */
export class OccupancyController extends Controller {
  dashboardUsers: Occupant[] = []
  dsbheader = ''
  exportData?: Filter & { header: string }

  /** HTML that the service stores also calls this method, so the order of the parameters must not change. */
  async getUserDetailsOnDashboard(
    tenant: FilterValue = '',
    email: FilterValue = '',
    phone: FilterValue = '',
    tenantEmail: FilterValue = '',
    tenantPhone: FilterValue = '',
    lastLoggedin: FilterValue = '',
    header = LANG.OCCUPANCY,
    vacant: FilterValue = '',
  ): Promise<void> {
    this.exportData = { tenant, email, phone, tenantEmail, tenantPhone, lastLoggedin, header, vacant }
    const request = DataService.getRequest(
      encodedPath`${getOwnSiteId()}/getUsersOnDashboard`,
      createOccupancyQuery(this.exportData),
    )
    const reply = await this.getAcceptedReply('users', request, { isAccepted: containsList })
    if (!reply) return
    const { rows } = parseListReply<Occupant>(reply)
    if (!rows.length) return popupMsg({ info: LANG.NO_RECORD_FOUND })
    this.dashboardUsers = rows
    this.dsbheader = header
    void openDialog(() => import('./OccupancyDialog.vue'), { occupancy: this }, { size: 'xl' })
  }

  exportDsbUserDetails(): void {
    if (!this.exportData) return
    openWithSession(
      settings.SERVER_URL + encodedPath`${getOwnSiteId()}/getDashboardUserDetailsForExport`,
      createOccupancyQuery(this.exportData),
    )
  }
}
