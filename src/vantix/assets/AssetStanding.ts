import { Controller } from '@/common/screen/Controller'
import { AssetsService } from '../api/AssetsService'
import { LocationService } from '../api/LocationService'
import type { Location } from '../records/location'
import type { ByUuid } from '../records/node'
import { followWorkOrders } from '../work-orders/news'

/** Where an asset is and whether it is broken down: what its record does not tell. */
export class AssetStanding extends Controller {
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
    this.onEnd(followWorkOrders(({ what }) => what !== 'edited' && this.getActiveBreakdowns()))
  }

  getActiveBreakdowns(): Promise<void> {
    return this.showRead(
      'count',
      () => AssetsService.getActiveBreakdowns(this.asset),
      ({ data }) => data?.[0] != null && (this.activeBreakdowns = Number(data[0])),
    )
  }

  async readLocation(uuid: string | null | undefined): Promise<void> {
    this.location = undefined
    const reply = uuid ? await this.newest('location', LocationService.getByUuid({ uuid })) : undefined
    if (reply) this.location = reply.data?.[0]?.location
  }
}
