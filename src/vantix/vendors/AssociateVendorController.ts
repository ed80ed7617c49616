import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { WholeList } from '@/common/ui/lists/WholeList'
import { AssetsService } from '../api/AssetsService'
import { VendorService } from '../api/VendorService'
import { warningDelete } from '../frame/warningDelete'
import { pickVendor } from '../pickers/pickVendor'
import { createCachedSearch } from '../pickers/createCachedSearch'
import type { Asset, Vendor } from '../records/asset'
import { openAddVendorDialog } from './openAddVendorDialog'
import { VendorRights } from './VendorRights'

export class AssociateVendorController extends Controller {
  readonly rights = this.addController(new VendorRights())
  readonly linkedVendors = this.addController(
    new WholeList<Vendor>(() => VendorService.getVendorsByAsset({ asset_uuid: this.props.formData.uuid })),
  )

  constructor(private readonly props: { formData: Asset }) {
    super()
  }

  override start(): void {
    this.rights.start()
    this.linkedVendors.start()
  }

  async associateVendor(): Promise<void> {
    const searchVendors = createCachedSearch(VendorService.getVendorBySite)
    const vendor = await pickVendor({
      list: async (text) => (await searchVendors(text)).filter((vendor) => !this.isLinked(vendor)),
      add: this.rights.vendorRights.create ? { label: LANG.VENDOR, create: this.createLinkedVendor } : undefined,
    })
    if (!vendor || this.isLinked(vendor)) return
    const linkVendor = () => AssetsService.associateVendorToAsset(this.createLinkBody(vendor))
    if (await this.sendWrite(`link ${vendor.uuid}`, linkVendor)) this.linkedVendors.allRows.push(vendor)
  }

  async dissociateVendor(vendor: Vendor): Promise<void> {
    const unlinkVendor = () => VendorService.dissociateVendor(this.createLinkBody(vendor))
    if (await this.sendWrite(`unlink ${vendor.uuid}`, unlinkVendor)) this.removeRow(vendor)
  }

  /** Deletes the vendor itself, not only its link to the asset. */
  async deleteVendor(vendor: Vendor): Promise<void> {
    if (!(await warningDelete(vendor))) return
    if (await this.sendWrite(`delete ${vendor.uuid}`, () => VendorService.deleteVendor(vendor))) this.removeRow(vendor)
  }

  private async createLinkedVendor(): Promise<Vendor | undefined> {
    const vendor = await openAddVendorDialog({ asset: this.props.formData })
    if (vendor) this.linkedVendors.allRows.unshift(vendor)
    return vendor
  }

  private createLinkBody({ uuid }: Vendor) {
    return { ...this.props.formData, vendor_uuid: uuid }
  }

  private isLinked({ uuid }: Vendor): boolean {
    return this.linkedVendors.allRows.some((vendor) => vendor.uuid === uuid)
  }

  private removeRow({ uuid }: Vendor): void {
    this.linkedVendors.allRows = this.linkedVendors.allRows.filter((vendor) => vendor.uuid !== uuid)
  }
}
