import { AdminScreen } from '@/admin/shell/AdminScreen'
import type { Query } from '@/common/http/address'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { Pages } from '@/common/ui/lists/Pages'
import type { MeterReading } from '../readingRecord'
import { UnitMeterService } from '../UnitMeterService'

/** A resident's own readings, and the consumption between them. */
export class ReadingController extends AdminScreen {
  view: 'read' | 'stats' = 'read'
  readonly readingPages = this.addController(
    new Pages<MeterReading>((_, page_no, per_page) => this.loadForOwnUnit('loadReadings', { per_page, page_no }), {
      size: 20,
    }),
  )
  readonly mtrData = this.addController(new LoadedRecord(() => this.loadForOwnUnit('loadConsumption'), getRowsIfList))

  override start(): void {
    void this.readingPages.search()
  }

  changeView(view: ReadingController['view']): void {
    this.view = view
    if (view === 'stats' && !this.mtrData.value) void this.mtrData.load()
  }

  /** Returns no rows for staff, because they have no unit. */
  private async loadForOwnUnit(operation: 'loadReadings' | 'loadConsumption', query?: Query): Promise<unknown> {
    const unit_no = this.loggedinUser.flat_no
    return unit_no ? UnitMeterService[operation]({ unit_no }, query) : []
  }
}
