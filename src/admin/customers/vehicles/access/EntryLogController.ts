import { today } from '@/common/format/dates'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { validateForm } from '@/common/ui/inputs/checks'
import { Pages } from '@/common/ui/lists/Pages'
import { PAGE_SIZE, type Id } from '../vehicleRequests'
import type { GateEntry } from './gateEntry'

export interface LogSearch {
  userId?: Id
  from_date: string
  to_date: string
}

function getVehicleLogData({ userId, from_date, to_date }: LogSearch, page_no: number, per_page: number) {
  const period = { from_date: `${from_date || today()} 00:00:00`, to_date: `${to_date || today()} 23:59:59` }
  return DataService.getRequest('vehicle/logdata', { per_page, page_no, userId, ...period })
}

export class EntryLogController extends Controller {
  searchForm: LogSearch = { from_date: today(), to_date: today() }
  readonly pages = this.addController(new Pages<GateEntry, LogSearch>(getVehicleLogData, { size: PAGE_SIZE }))

  async searchVehicleLogData(): Promise<void> {
    const { from_date, to_date } = this.searchForm
    const requiredMessage = LANG.INVALID_INPUTS_BOTH_FROM_DATE_AND_TO_DATE_ARE_REQUIRED
    if (!validateForm([[!from_date !== !to_date, requiredMessage, from_date ? 'to_date' : 'from_date']])) return
    await this.pages.search({ ...this.searchForm })
  }
}
