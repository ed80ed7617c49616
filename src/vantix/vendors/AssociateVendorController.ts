import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { WholeList } from '@/common/ui/lists/WholeList'
import { AssetsService } from '../api/AssetsService'
import { VendorService } from '../api/VendorService'
import { warningDelete } from '../frame/warningDelete'
import { pickVendor } from '../pickers/pickVendor'
import { readOnce } from '../pickers/readOnce'
import type { Asset, Vendor } from '../records/asset'
import { addVendor } from './addVendor'
import { VendorRights } from './VendorRights'

/** The vendors of one asset. */
export class AssociateVendorController extends Controller {
  readonly rights = this.has(new VendorRights())
  readonly linked = this.has(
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
    const search = readOnce(VendorService.getVendorBySite)
    const vendor = await pickVendor({
      list: async (text) => (await search(text)).filter((vendor) => !this.isLinked(vendor)),
      add: this.rights.onVendors.create ? { label: LANG.VENDOR, create: this.addLinkedVendor } : undefined,
    })
    if (!vendor || this.isLinked(vendor)) return
    const link = () => AssetsService.associateVendorToAsset(this.assetWith(vendor))
    if (await this.send(`link ${vendor.uuid}`, link)) this.linked.all.push(vendor)
  }

  async dissociateVendor(vendor: Vendor): Promise<void> {
    const unlink = () => VendorService.dissociateVendor(this.assetWith(vendor))
    if (await this.send(`unlink ${vendor.uuid}`, unlink)) this.drop(vendor)
  }

  /** Deletes the vendor itself, not only its link. */
  async deleteVendor(vendor: Vendor): Promise<void> {
    if (!(await warningDelete(vendor))) return
    if (await this.send(`delete ${vendor.uuid}`, () => VendorService.deleteVendor(vendor))) this.drop(vendor)
  }

  private async addLinkedVendor(): Promise<Vendor | undefined> {
    const vendor = await addVendor({ asset: this.props.formData })
    if (vendor) this.linked.all.unshift(vendor)
    return vendor
  }

  private assetWith({ uuid }: Vendor) {
    return { ...this.props.formData, vendor_uuid: uuid }
  }

  private isLinked({ uuid }: Vendor): boolean {
    return this.linked.all.some((vendor) => vendor.uuid === uuid)
  }

  private drop({ uuid }: Vendor): void {
    this.linked.all = this.linked.all.filter((vendor) => vendor.uuid !== uuid)
  }
}
