import { AdminScreen } from '@/admin/shell/Screen'
import type { Query } from '@/common/http/address'
import { getRowsIfList, LoadedRecord } from '@/common/screen/Loaded'
import { Pages } from '@/common/ui/lists/Pages'
import type { MeterReading } from '../readingRecord'
import { UnitMeter } from '../UnitMeter'

/** A resident's own readings, and the consumption between them. */
export class ReadingController extends AdminScreen {
  view: 'read' | 'stats' = 'read'
  readonly pages = this.addController(
    new Pages<MeterReading>((_, page_no, per_page) => this.ofOwnUnit('readings', { per_page, page_no }), { size: 20 }),
  )
  readonly mtrData = this.addController(new LoadedRecord(() => this.ofOwnUnit('consumption'), getRowsIfList))

  override start(): void {
    void this.pages.search()
  }

  changeView(view: ReadingController['view']): void {
    this.view = view
    if (view === 'stats' && !this.mtrData.value) void this.mtrData.load()
  }

  /** The staff have no unit, and so no readings. */
  private async ofOwnUnit(call: 'readings' | 'consumption', query?: Query): Promise<unknown> {
    const unit_no = this.loggedinUser.flat_no
    return unit_no ? UnitMeter[call]({ unit_no }, query) : []
  }
}
