import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { AssetsService } from '../api/AssetsService'
import type { AssetRow } from '../records/asset'

/** The page that opens when somebody follows a shared link to an asset. */
export class AssetPageController extends Controller {
  /** Empty if the asset doesn't exist or has been deleted. */
  readonly assetRows = this.addController(new LoadedRecord(this.requestAsset, getRowsIfList<AssetRow>))

  constructor(private readonly sequence: string) {
    super()
  }

  override start(): void {
    void this.assetRows.load()
  }

  private requestAsset() {
    return AssetsService.getAssetBySequence({ sequence: this.sequence })
  }
}
