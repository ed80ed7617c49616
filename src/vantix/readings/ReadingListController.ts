import { LANG } from '@/common/language/texts'
import { getRights } from '@/common/rights/hasRight'
import { Controller } from '@/common/screen/Controller'
import { LoadedRecord } from '@/common/screen/LoadedRecord'
import { getSignedInUser } from '@/common/session/session'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { exportList } from '@/common/ui/lists/exportList'
import { AssetsService } from '../api/AssetsService'
import { IotService, isIotSuccess, type Reading } from '../api/IotService'
import { timestamp } from '../frame/display'
import { warningDelete } from '../frame/warningDelete'
import type { Efficiency } from '../records/asset'
import { parseStoredList } from '../records/node'
import { createInitialValues, READING_COLUMNS } from './reading'

/** The latest run-time readings of an asset, and the efficiency that the service computes from them. */
export class ReadingListController extends Controller {
  readonly rights = getRights(getSignedInUser().permissions, 'PPM_WRK')
  /** Newest first. */
  readonly readings = this.addController(
    new LoadedRecord(
      () => IotService.getAssetReadings({ device: this.asset._ID }),
      ({ data }) => parseStoredList(data?.efficiency),
    ),
  )
  readonly efficiency = this.addController(
    new LoadedRecord(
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
    // Loads the readings again, because the new one starts where the latest one ended.
    const readings = await this.readings.load()
    if (!readings) return
    const props = { parentObj: this.asset, formData: createInitialValues(readings) }
    if (await openDialog(() => import('./AddReading.vue'), props)) await this.load()
  }

  async deleteReading({ _ID, 'Start Time': startTime }: Reading): Promise<void> {
    if (!(await warningDelete({ Name: `${LANG.READING} ${timestamp(startTime, 'DD MMM, h:mm a')}` }))) return
    const sendDelete = () => IotService.deleteReading({ device: this.asset._ID, _ID: _ID! })
    if (await this.sendWrite(`delete ${_ID}`, sendDelete, { isAccepted: isIotSuccess })) await this.load()
  }

  download(): Promise<void> {
    return exportList('csv', { title: LANG.READINGS, columns: READING_COLUMNS, rows: this.readings.value ?? [] })
  }
}
