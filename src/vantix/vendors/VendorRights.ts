import { getRights, type Rights } from '@/common/rights/hasRight'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { SiteService } from '../api/SiteService'

/** If a site uses another site's vendors, its users can link them to assets, but not add, change or delete them. */
export class VendorRights extends Controller {
  readonly userRights = getRights(getSignedInUser().permissions, 'PPM_VDR')
  areVendorsShared = false

  override start(): void {
    void this.loadVendorSharing()
  }

  get vendorRights(): Rights {
    return this.areVendorsShared ? { ...this.userRights, create: false, update: false, delete: false } : this.userRights
  }

  private async loadVendorSharing(): Promise<void> {
    const settings = await this.getAcceptedReply('settings', SiteService.getPPMConfig())
    this.areVendorsShared = Boolean(Object(settings).vendor_ref_site_id)
  }
}
