import { today } from '@/common/format/dates'
import { DataService } from '@/common/http/DataService'
import { Controller } from '@/common/screen/Controller'
import { Pages } from '@/common/ui/lists/Pages'
import type { GateEntry } from '../access/gateEntry'
import { PAGE_SIZE, type Id } from '../records'

const WATCH = { ms: 2000, times: 11 }

/** One vehicle's passages of today, and a trial passage to see that its tag works. */
export class TodaysLogController extends Controller {
  isWatching = false
  readonly logs = this.addController(new Pages<GateEntry>(this.getLastLog, { size: PAGE_SIZE }))

  constructor(private readonly vehicleId: Id) {
    super()
  }

  override start(): void {
    void this.logs.search()
  }

  /** The gate reports the entry some seconds later, so the log is watched for a while. */
  async mimicEntry(): Promise<void> {
    const enter = () => DataService.postRequest('mimicvehicleentry', { id: this.vehicleId })
    if (!(await this.sendWrite('entry', enter, { place: 'snackbar' }))) return
    let left = WATCH.times
    this.isWatching = true
    this.runRepeatedly('watch', WATCH.ms, () => {
      void this.logs.reload()
      return (this.isWatching = --left > 0)
    })
  }

  private getLastLog(_: void, page_no: number, per_page: number) {
    return DataService.getRequest('vehicle/logs', { per_page, page_no, vehicle_id: this.vehicleId, from: today() })
  }
}
