import { loadOrThrow } from '@/common/http/currentVersion'
import { OutdatedError, getRowsOrThrow } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { WholeList } from '@/common/ui/lists/WholeList'
import { AssetsService } from '@/vantix/api/AssetsService'
import { pickAsset, searchAsset } from '@/vantix/pickers/pickAsset'
import type { Asset } from '@/vantix/records/asset'
import { openAssetView } from '@/vantix/viewer/openAssetView'
import { notifyAssetRelationListeners } from '../relationChanges'
import { AssetRemoval } from './AssetRemoval'

export class ChildAssetController extends Controller {
  readonly children = this.addController(
    new WholeList<Asset>(() => AssetsService.getChildAsset({ asset_uuid: this.props.formData.uuid })),
  )
  private readonly assetRemoval = this.addController(new AssetRemoval())

  constructor(private readonly props: { formData: Asset }) {
    super()
  }

  override start(): void {
    this.children.start()
  }

  async addChild(): Promise<void> {
    const searchUnrelated = async (text: string) => {
      const [matchingAssets, ancestorUuids] = await Promise.all([searchAsset(text), this.loadOwnAndAncestorUuids()])
      const relatedUuids = [...ancestorUuids, ...this.children.allRows.map(({ uuid }) => uuid)]
      return matchingAssets.filter(({ uuid }) => !relatedUuids.includes(uuid))
    }
    const picked = await pickAsset(searchUnrelated, LANG.PLEASE_CHOOSE_WHICH_ASSET_YOU_WOULD_LIKE_TO_ADD_AS_CHILD)
    if (!picked) return
    const linkUnlessAncestor = async () => {
      // A colleague may have made the picked asset an ancestor of this asset since the search.
      if ((await loadOrThrow(this.loadOwnAndAncestorUuids())).includes(picked.uuid))
        throw new OutdatedError(LANG.RECORD_HAS_CHANGED)
      return AssetsService.addChildAsset({ ...picked, asset_uuid: this.props.formData.uuid })
    }
    if (await this.sendWrite(`link ${picked.uuid}`, linkUnlessAncestor)) await this.notifyAndReloadChildren()
  }

  async openChild(asset: Asset): Promise<void> {
    await openAssetView({ asset }, this.notifyAndReloadChildren)
  }

  async dissociate({ uuid }: Asset): Promise<void> {
    const sendUnlink = () => AssetsService.removeChildAsset({ ...this.props.formData, asset_uuid: uuid })
    if (await this.sendWrite(`unlink ${uuid}`, sendUnlink)) await this.notifyAndReloadChildren()
  }

  async deleteChild(child: Asset): Promise<void> {
    if (await this.assetRemoval.deleteAsset(child)) await this.notifyAndReloadChildren()
  }

  /**
   * Returns the uuids of the asset and all its ancestors. None of them can become a child of this asset, because the
   * assets would then form a circle. The screen with all assets starts with those without a parent, so it would not
   * show the circle.
   */
  private async loadOwnAndAncestorUuids(): Promise<string[]> {
    const uuids: string[] = []
    let uuid: string | undefined = this.props.formData.uuid
    while (uuid && !uuids.includes(uuid)) {
      uuids.push(uuid)
      uuid = getRowsOrThrow<Asset>(await AssetsService.getAssetByUuid({ asset_uuid: uuid }))[0]?.asset_uuid
    }
    return uuids
  }

  private notifyAndReloadChildren(): Promise<void> {
    notifyAssetRelationListeners()
    return this.children.reload()
  }
}
