import { readBeforeWrite } from '@/common/http/current'
import { OutdatedError, getRowsOrThrow } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { WholeList } from '@/common/ui/lists/WholeList'
import { AssetsService } from '@/vantix/api/AssetsService'
import { pickAsset, searchAsset } from '@/vantix/pickers/pickAsset'
import type { Asset } from '@/vantix/records/asset'
import { openAssetView } from '@/vantix/viewer/openAssetView'
import { announceFamilyChange } from '../family'
import { AssetRemoval } from './AssetRemoval'

export class ChildAssetController extends Controller {
  readonly children = this.addController(
    new WholeList<Asset>(() => AssetsService.getChildAsset({ asset_uuid: this.props.formData.uuid })),
  )
  private readonly removal = this.addController(new AssetRemoval())

  constructor(private readonly props: { formData: Asset }) {
    super()
  }

  override start(): void {
    this.children.start()
  }

  async addChild(): Promise<void> {
    const search = async (text: string) => {
      const [found, line] = await Promise.all([searchAsset(text), this.ancestry()])
      const relatives = [...line, ...this.children.allRows.map(({ uuid }) => uuid)]
      return found.filter(({ uuid }) => !relatives.includes(uuid))
    }
    const picked = await pickAsset(search, LANG.PLEASE_CHOOSE_WHICH_ASSET_YOU_WOULD_LIKE_TO_ADD_AS_CHILD)
    if (!picked) return
    const link = async () => {
      // A colleague may have put this asset into the picked one since the search.
      if ((await readBeforeWrite(this.ancestry())).includes(picked.uuid))
        throw new OutdatedError(LANG.RECORD_HAS_CHANGED)
      return AssetsService.addChildAsset({ ...picked, asset_uuid: this.props.formData.uuid })
    }
    if (await this.sendWrite(`link ${picked.uuid}`, link)) await this.changed()
  }

  async open(asset: Asset): Promise<void> {
    await openAssetView({ asset }, this.changed)
  }

  async dissociate({ uuid }: Asset): Promise<void> {
    const unlink = () => AssetsService.removeChildAsset({ ...this.props.formData, asset_uuid: uuid })
    if (await this.sendWrite(`unlink ${uuid}`, unlink)) await this.changed()
  }

  async deleteChild(child: Asset): Promise<void> {
    if (await this.removal.deleteAsset(child)) await this.changed()
  }

  /**
   * The asset and all that it lies in. With one of them as its child, the whole line would vanish from the list of
   * parents.
   */
  private async ancestry(): Promise<string[]> {
    const line: string[] = []
    let uuid: string | undefined = this.props.formData.uuid
    while (uuid && !line.includes(uuid)) {
      line.push(uuid)
      uuid = getRowsOrThrow<Asset>(await AssetsService.getAssetByUuid({ asset_uuid: uuid }))[0]?.asset_uuid
    }
    return line
  }

  private changed(): Promise<void> {
    announceFamilyChange()
    return this.children.reload()
  }
}
