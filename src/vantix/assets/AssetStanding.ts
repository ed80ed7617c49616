import { Controller } from '@/common/screen/Controller'
import { AssetsService } from '../api/AssetsService'
import { LocationService } from '../api/LocationService'
import type { Location } from '../records/location'
import type { ByUuid } from '../records/node'
import { onWorkOrderChange } from '../work-orders/news'

/** Where an asset is and whether it is broken down: what its record does not tell. */
export class AssetState extends Controller {
  /** Undefined until the service has told. */
  activeBreakdowns?: number

  constructor(
    private readonly asset: ByUuid,
    public location?: Location | null,
  ) {
    super()
  }

  override start(): void {
    void this.getActiveBreakdowns()
    this.onEnd(onWorkOrderChange(({ what }) => what !== 'edited' && this.getActiveBreakdowns()))
  }

  getActiveBreakdowns(): Promise<void> {
    return this.loadAndShow(
      'count',
      () => AssetsService.getActiveBreakdowns(this.asset),
      ({ data }) => data?.[0] != null && (this.activeBreakdowns = Number(data[0])),
    )
  }

  async loadLocation(uuid: string | null | undefined): Promise<void> {
    this.location = undefined
    const reply = uuid ? await this.latestResult('location', LocationService.getByUuid({ uuid })) : undefined
    if (reply) this.location = reply.data?.[0]?.location
  }
}
