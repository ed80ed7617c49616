import { AdminScreen } from '@/admin/shell/Screen'
import { getUnitPrefix, type UnitChoice } from '@/common/ui/inputs/unitChoice'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { Table } from '@/common/ui/lists/Table'
import { getReadingErrors, type ReadingError } from './reports'
import { SyncController } from './SyncController'

/** What went wrong with a day's readings: the vendors' syncs, the units that used nothing, and the faulty readings. */
export class MeterDashboardController extends AdminScreen {
  tab: 'runs' | 'idle' | 'errors' = 'runs'
  area: UnitChoice = {}
  readonly sync = this.addController(new SyncController())
  readonly runs = new Table(() => this.sync.syncData.value?.sync_detail ?? [])
  readonly idle = new Table(() => this.sync.syncData.value?.no_consumption ?? [])
  readonly readingErrors = this.addController(
    new LoadedList<ReadingError, { date: string; unit_like: string }>(getReadingErrors),
  )

  override start(): void {
    this.showDay(this.sync.date)
  }

  /** A date that is half typed is empty. */
  showDay(date?: string | null): void {
    if (!date) return
    void this.sync.getSyncDetail(date)
    this.getErrorReport()
  }

  getErrorReport(area = this.area): void {
    this.area = area
    void this.readingErrors.load({ date: this.sync.date, unit_like: getUnitPrefix(area) })
  }
}
