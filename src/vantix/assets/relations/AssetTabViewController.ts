import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { toast } from '@/common/toast'
import { WholeList } from '@/common/ui/lists/WholeList'
import { AssetsService } from '@/vantix/api/AssetsService'
import { VendorService } from '@/vantix/api/VendorService'
import type { Asset } from '@/vantix/records/asset'
import type { WithUuid } from '@/vantix/records/node'

export class AssetTabViewController extends Controller {
  readonly linkedAssets = this.addController(
    new WholeList<Asset>(() => AssetsService.getAssetByVendor({ vendor_uuid: this.vendor.uuid })),
  )

  constructor(private readonly vendor: WithUuid) {
    super()
  }

  override start(): void {
    this.linkedAssets.start()
  }

  searchAssets(str: string) {
    return AssetsService.getAllAssetBySearch({ str })
  }

  async associate(asset: Asset): Promise<void> {
    if (this.linkedAssets.allRows.some(({ uuid }) => uuid === asset.uuid)) return toast('info', LANG.ALREADY_ASSOCIATED)
    const sendLink = () => AssetsService.associateVendorToAsset({ ...asset, vendor_uuid: this.vendor.uuid })
    if (await this.sendWrite(`link ${asset.uuid}`, sendLink)) this.linkedAssets.allRows.unshift(asset)
  }

  async dissociate(asset: Asset): Promise<void> {
    const sendUnlink = () => VendorService.dissociateVendor({ ...asset, vendor_uuid: this.vendor.uuid })
    if (await this.sendWrite(`unlink ${asset.uuid}`, sendUnlink))
      this.linkedAssets.allRows = this.linkedAssets.allRows.filter(({ uuid }) => uuid !== asset.uuid)
  }
}
