import { hasRight } from '@/common/rights/hasRight'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { WholeList } from '@/common/ui/lists/WholeList'
import { LocationService } from '@/vantix/api/LocationService'
import type { AssetRow } from '@/vantix/records/asset'
import type { Location } from '@/vantix/records/location'
import { openAssetView } from '@/vantix/viewer/openAssetView'
import { AddAssetCtrl } from '../adding/AddAssetCtrl'
import { onAssetRelationChange } from '../relationChanges'

/** The assets at one location. */
export class AssetsController extends Controller {
  readonly canAdd = hasRight(getSignedInUser().permissions, 'PPM_AST', 'C')
  readonly assets = this.addController(new WholeList<AssetRow>(() => LocationService.getAssets(this.location)))
  readonly addDialog = this.addController(new AddAssetCtrl())

  constructor(private readonly location: Location) {
    super()
  }

  override start(): void {
    this.assets.start()
    this.onEnd(onAssetRelationChange(this.assets.reload))
  }

  async addAsset(): Promise<void> {
    if (await this.addDialog.open(this.location)) await this.assets.reload()
  }

  async openAsset(row: AssetRow): Promise<void> {
    await openAssetView(row, this.assets.reload)
  }
}
