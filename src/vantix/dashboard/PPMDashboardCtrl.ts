import { parseJsonObject } from '@/common/format/parseJson'
import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { AssetService } from '../api/AssetService'
import { DashboardService } from '../api/legacy/DashboardService'

interface LegacyAsset {
  id: number
  name: string
  data?: unknown
}

const parseAssets = (reply: unknown) =>
  getRowsIfList<LegacyAsset>(reply)?.map((asset) => ({ ...asset, data: parseJsonObject(asset.data) }))

/** Loads the assets and a summary of the tasks from an older version of the service. */
export class PPMDashboardCtrl extends Controller {
  readonly assets = this.addController(new LoadedRecord(() => AssetService.getAllAssets(), parseAssets))
  readonly summary = this.addController(
    new LoadedRecord(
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
