import { today } from '@/common/format/dates'
import { DataService } from '@/common/http/DataService'
import { Controller } from '@/common/screen/Controller'
import { Pages } from '@/common/ui/lists/Pages'
import type { GateEntry } from '../access/gateEntry'
import { PAGE_SIZE, type Id } from '../vehicleRequests'

const LOG_POLLING = { ms: 2000, times: 11 }

/** Shows when a vehicle passed the gates today, and can simulate an entry to test its tag. */
export class TodaysLogController extends Controller {
  isPolling = false
  readonly logs = this.addController(new Pages<GateEntry>(this.getLastLog, { size: PAGE_SIZE }))

  constructor(private readonly vehicleId: Id) {
    super()
  }

  override start(): void {
    void this.logs.search()
  }

  /** The log contains the simulated entry only after some seconds, so it is reloaded repeatedly. */
  async mimicEntry(): Promise<void> {
    const sendEntry = () => DataService.postRequest('mimicvehicleentry', { id: this.vehicleId })
    if (!(await this.sendWrite('entry', sendEntry, { place: 'snackbar' }))) return
    let pollsLeft = LOG_POLLING.times
    this.isPolling = true
    this.runRepeatedly('watch', LOG_POLLING.ms, () => {
      void this.logs.reload()
      return (this.isPolling = --pollsLeft > 0)
    })
  }

  private getLastLog(_: void, page_no: number, per_page: number) {
    return DataService.getRequest('vehicle/logs', { per_page, page_no, vehicle_id: this.vehicleId, from: today() })
  }
}
