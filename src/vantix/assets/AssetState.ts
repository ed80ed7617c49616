import { Controller } from '@/common/screen/Controller'
import { AssetsService } from '../api/AssetsService'
import { LocationService } from '../api/LocationService'
import type { Location } from '../records/location'
import type { WithUuid } from '../records/node'
import { onWorkOrderChange } from '../work-orders/workOrderChanges'

/** The location of an asset and the number of its open breakdowns, which are loaded separately from the asset. */
export class AssetState extends Controller {
  /** Undefined until the service has answered. */
  activeBreakdownCount?: number

  constructor(
    private readonly asset: WithUuid,
    public location?: Location | null,
  ) {
    super()
  }

  override start(): void {
    void this.loadActiveBreakdownCount()
    this.onEnd(onWorkOrderChange(({ action }) => action !== 'edited' && this.loadActiveBreakdownCount()))
  }

  loadActiveBreakdownCount(): Promise<void> {
    return this.loadAndShow(
      'count',
      () => AssetsService.getActiveBreakdowns(this.asset),
      ({ data }) => data?.[0] != null && (this.activeBreakdownCount = Number(data[0])),
    )
  }

  async loadLocation(uuid: string | null | undefined): Promise<void> {
    this.location = undefined
    const reply = uuid ? await this.getResultIfLatest('location', LocationService.getByUuid({ uuid })) : undefined
    if (reply) this.location = reply.data?.[0]?.location
  }
}
