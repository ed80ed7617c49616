import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/Loaded'
import { AssetsService } from '../api/AssetsService'
import type { AssetRow } from '../records/asset'

/** An asset on a page of its own, which a shared link opens. */
export class AssetPageController extends Controller {
  /** No row when there is no such asset, or no longer. */
  readonly found = this.addController(new LoadedRecord(this.getAsset, getRowsIfList<AssetRow>))

  constructor(private readonly sequence: string) {
    super()
  }

  override start(): void {
    void this.found.load()
  }

  private getAsset() {
    return AssetsService.getAssetBySequence({ sequence: this.sequence })
  }
}
