import { containsList, parseListReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { AssetsService } from '@/vantix/api/AssetsService'
import { loadAssets } from '@/vantix/frame/loadSite'
import { warningDelete } from '@/vantix/frame/warningDelete'
import type { Asset } from '@/vantix/records/asset'
import { announceFamilyChange } from '../family'

/** Deleting an asset, and its children with it if the person says so. */
export class AssetRemoval extends Controller {
  /** Whether it was deleted. It is kept when a child could not be deleted, so that the child can still be found. */
  async deleteAsset(asset: Asset): Promise<boolean> {
    const read = AssetsService.getChildAsset({ asset_uuid: asset.uuid })
    const found = await this.acceptedReply('children', read, { isAccepted: containsList })
    if (!found) return false
    const children = parseListReply<Asset>(found).rows
    const answer = await warningDelete({ Name: asset.Name, _children: children })
    if (!answer) return false

    const gone = await Promise.all((answer.child ? children : []).map(this.markDeleted))
    const isGone = gone.every(Boolean) && (await this.markDeleted(asset))
    if (!isGone && gone.some(Boolean)) announceFamilyChange()
    void loadAssets()
    return isGone
  }

  private async markDeleted(asset: Asset): Promise<boolean> {
    return Boolean(await this.sendWrite(`delete ${asset.uuid}`, () => AssetsService.deleteAsset(asset)))
  }
}
