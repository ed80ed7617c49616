import { containsList, parseListReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { AssetsService } from '@/vantix/api/AssetsService'
import { loadAssets } from '@/vantix/frame/loadSite'
import { warningDelete } from '@/vantix/frame/warningDelete'
import type { Asset } from '@/vantix/records/asset'
import { notifyAssetRelationListeners } from '../relationChanges'

/** Deletes an asset. The person decides whether its children are deleted too. */
export class AssetRemoval extends Controller {
  /**
   * Returns whether the asset was deleted. It is kept if one of its children can't be deleted, so that the person can
   * still find this child.
   */
  async deleteAsset(asset: Asset): Promise<boolean> {
    const childrenRequest = AssetsService.getChildAsset({ asset_uuid: asset.uuid })
    const childrenReply = await this.getAcceptedReply('children', childrenRequest, { isAccepted: containsList })
    if (!childrenReply) return false
    const children = parseListReply<Asset>(childrenReply).rows
    const answer = await warningDelete({ Name: asset.Name, _children: children })
    if (!answer) return false

    const deletedChildren = await Promise.all((answer.child ? children : []).map(this.sendDelete))
    const isDeleted = deletedChildren.every(Boolean) && (await this.sendDelete(asset))
    if (!isDeleted && deletedChildren.some(Boolean)) notifyAssetRelationListeners()
    void loadAssets()
    return isDeleted
  }

  private async sendDelete(asset: Asset): Promise<boolean> {
    return Boolean(await this.sendWrite(`delete ${asset.uuid}`, () => AssetsService.deleteAsset(asset)))
  }
}
