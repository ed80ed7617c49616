import { decoded } from '@/common/format/decoded'
import { Controller } from '@/common/screen/Controller'
import { listIn, Loaded } from '@/common/screen/Loaded'
import { AssetService } from '../api/AssetService'
import { DashboardService } from '../api/legacy/DashboardService'

interface LegacyAsset {
  id: number
  name: string
  data?: unknown
}

const assetsIn = (reply: unknown) =>
  listIn<LegacyAsset>(reply)?.map((asset) => ({ ...asset, data: decoded(asset.data) }))

/** What the older, per-society calls say of the site's tasks and assets. */
export class PPMDashboardCtrl extends Controller {
  readonly assets = this.has(new Loaded(() => AssetService.getAllAssets(), assetsIn))
  readonly summary = this.has(
    new Loaded(
      () => DashboardService.getSummary(),
      ({ data }) => (data?.all ? data : undefined),
      {},
    ),
  )

  override start(): void {
    void this.assets.load()
    void this.summary.load()
  }
}
