import { LANG } from '@/common/language/texts'
import { rightsOn } from '@/common/rights/hasRight'
import { Controller } from '@/common/screen/Controller'
import { Loaded } from '@/common/screen/Loaded'
import { signedInUser } from '@/common/session/session'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { exportList } from '@/common/ui/lists/exportList'
import { AssetsService } from '../api/AssetsService'
import { IotService, isLogged, type Reading } from '../api/IotService'
import { timestamp } from '../frame/display'
import { warningDelete } from '../frame/warningDelete'
import type { Efficiency } from '../records/asset'
import { listOf } from '../records/node'
import { newReading, READING_COLUMNS } from './reading'

/** An asset's latest run-time readings, and the efficiency that the service computes from them. */
export class ReadingListController extends Controller {
  readonly rights = rightsOn(signedInUser().permissions, 'PPM_WRK')
  /** Newest first. */
  readonly readings = this.has(
    new Loaded(
      () => IotService.getAssetReadings({ device: this.asset._ID }),
      ({ data }) => listOf(data?.efficiency),
    ),
  )
  readonly efficiency = this.has(
    new Loaded(
      () => AssetsService.getAssetEfficiency(this.asset),
      ({ data }): Efficiency => data?.summary ?? {},
    ),
  )

  constructor(private readonly asset: { _ID: number }) {
    super()
  }

  override start(): void {
    void this.load()
  }

  async load(): Promise<void> {
    await Promise.all([this.readings.load(), this.efficiency.load()])
  }

  async addReading(): Promise<void> {
    // The meter goes on from the newest ones, which somebody may have just added.
    const readings = await this.readings.load()
    if (!readings) return
    const props = { parentObj: this.asset, formData: newReading(readings) }
    if (await openDialog(() => import('./AddReading.vue'), props)) await this.load()
  }

  async deleteReading({ _ID, 'Start Time': start }: Reading): Promise<void> {
    if (!(await warningDelete({ Name: `${LANG.READING} ${timestamp(start, 'DD MMM, h:mm a')}` }))) return
    const remove = () => IotService.deleteReading({ device: this.asset._ID, _ID: _ID! })
    if (await this.send(`delete ${_ID}`, remove, { accepted: isLogged })) await this.load()
  }

  download(): Promise<void> {
    return exportList('csv', { title: LANG.READINGS, columns: READING_COLUMNS, rows: this.readings.value ?? [] })
  }
}
