import { Controller } from '@/common/screen/Controller'
import { AssetsService } from '../api/AssetsService'
import type { AssetRow } from '../records/asset'

/** An asset on a page of its own, which a shared link opens. */
export class AssetPageController extends Controller {
  object?: AssetRow

  constructor(private readonly sequence: string) {
    super()
  }

  override async start(): Promise<void> {
    const reply = await this.newest('asset', AssetsService.getAssetBySequence({ sequence: this.sequence }))
    this.object = reply?.data?.[0]
  }
}
