import { getRights, type Rights } from '@/common/rights/hasRight'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { SiteService } from '../api/SiteService'

/** A site that uses the vendors of another may see and link them, but not add, change or delete one. */
export class VendorRights extends Controller {
  readonly ofUser = getRights(getSignedInUser().permissions, 'PPM_VDR')
  areShared = false

  override start(): void {
    void this.readSettings()
  }

  get onVendors(): Rights {
    return this.areShared ? { ...this.ofUser, create: false, update: false, delete: false } : this.ofUser
  }

  private async readSettings(): Promise<void> {
    const settings = await this.acceptedReply('settings', SiteService.getPPMConfig())
    this.areShared = Boolean(Object(settings).vendor_ref_site_id)
  }
}
