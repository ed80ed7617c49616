import { AdminScreen } from '@/admin/shell/AdminScreen'
import { getUnitNumberPrefix, type UnitChoice } from '@/common/ui/inputs/unitChoice'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { Table } from '@/common/ui/lists/Table'
import { getReadingErrors, type ReadingError } from './reports'
import { SyncController } from './SyncController'

/** Shows one day's syncs (requests for the vendors' readings), the units without consumption, and faulty readings. */
export class MeterDashboardController extends AdminScreen {
  tab: 'runs' | 'idle' | 'errors' = 'runs'
  chosenUnits: UnitChoice = {}
  readonly syncController = this.addController(new SyncController())
  readonly runsTable = new Table(() => this.syncController.syncData.value?.sync_detail ?? [])
  readonly idleUnitsTable = new Table(() => this.syncController.syncData.value?.no_consumption ?? [])
  readonly readingErrors = this.addController(
    new LoadedList<ReadingError, { date: string; unit_like: string }>(getReadingErrors),
  )

  override start(): void {
    this.loadSyncAndErrorReport(this.syncController.date)
  }

  /** `date` is empty while the person is still typing it. */
  loadSyncAndErrorReport(date?: string | null): void {
    if (!date) return
    void this.syncController.getSyncDetail(date)
    this.getErrorReport()
  }

  getErrorReport(chosenUnits = this.chosenUnits): void {
    this.chosenUnits = chosenUnits
    void this.readingErrors.load({ date: this.syncController.date, unit_like: getUnitNumberPrefix(chosenUnits) })
  }
}
