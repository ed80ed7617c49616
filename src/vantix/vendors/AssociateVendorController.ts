import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { WholeList } from '@/common/ui/lists/WholeList'
import { AssetsService } from '../api/AssetsService'
import { VendorService } from '../api/VendorService'
import { warningDelete } from '../frame/warningDelete'
import { pickVendor } from '../pickers/pickVendor'
import { createCachedSearch } from '../pickers/readOnce'
import type { Asset, Vendor } from '../records/asset'
import { addVendor } from './addVendor'
import { VendorRights } from './VendorRights'

/** The vendors of one asset. */
export class AssociateVendorController extends Controller {
  readonly rights = this.addController(new VendorRights())
  readonly linked = this.addController(
    new WholeList<Vendor>(() => VendorService.getVendorsByAsset({ asset_uuid: this.props.formData.uuid })),
  )

  constructor(private readonly props: { formData: Asset }) {
    super()
  }

  override start(): void {
    this.rights.start()
    this.linked.start()
  }

  async associateVendor(): Promise<void> {
    const search = createCachedSearch(VendorService.getVendorBySite)
    const vendor = await pickVendor({
      list: async (text) => (await search(text)).filter((vendor) => !this.isLinked(vendor)),
      add: this.rights.onVendors.create ? { label: LANG.VENDOR, create: this.addLinkedVendor } : undefined,
    })
    if (!vendor || this.isLinked(vendor)) return
    const link = () => AssetsService.associateVendorToAsset(this.assetWith(vendor))
    if (await this.sendWrite(`link ${vendor.uuid}`, link)) this.linked.allRows.push(vendor)
  }

  async dissociateVendor(vendor: Vendor): Promise<void> {
    const unlink = () => VendorService.dissociateVendor(this.assetWith(vendor))
    if (await this.sendWrite(`unlink ${vendor.uuid}`, unlink)) this.drop(vendor)
  }

  /** Deletes the vendor itself, not only its link. */
  async deleteVendor(vendor: Vendor): Promise<void> {
    if (!(await warningDelete(vendor))) return
    if (await this.sendWrite(`delete ${vendor.uuid}`, () => VendorService.deleteVendor(vendor))) this.drop(vendor)
  }

  private async addLinkedVendor(): Promise<Vendor | undefined> {
    const vendor = await addVendor({ asset: this.props.formData })
    if (vendor) this.linked.allRows.unshift(vendor)
    return vendor
  }

  private assetWith({ uuid }: Vendor) {
    return { ...this.props.formData, vendor_uuid: uuid }
  }

  private isLinked({ uuid }: Vendor): boolean {
    return this.linked.allRows.some((vendor) => vendor.uuid === uuid)
  }

  private drop({ uuid }: Vendor): void {
    this.linked.allRows = this.linked.allRows.filter((vendor) => vendor.uuid !== uuid)
  }
}
