import { addnoofdays, getYMD } from '@/common/format/calendarDays'
import { containsList, parseListReply, type ApiReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { DashboardService, type Days } from '../api/legacy/DashboardService'

const toDateRange = (first?: Date, last = first): Days => ({ start_date: getYMD(first), end_date: getYMD(last) })

/** The first and last day of a period. An `offset` of 0 means the current period, and -1 the previous one. */
export const DATE_RANGE_GETTERS = {
  day: (offset: number, now = new Date()) => toDateRange(addnoofdays(now, offset)),
  /** On a Sunday, the current week is the one that begins the next day. */
  week(offset: number, now = new Date()) {
    const monday = addnoofdays(now, 1 - now.getDay() + 7 * offset)
    return toDateRange(monday, addnoofdays(monday, 6))
  },
  month(offset: number, now = new Date()) {
    const [year, month] = [now.getFullYear(), now.getMonth() + offset]
    return toDateRange(new Date(year, month, 1), new Date(year, month + 1, 0))
  },
}

/** Loads figures about assets and tasks. No view uses them yet. While a request is pending, other calls are ignored. */
export class PeriodFigures extends Controller {
  loadAssetStatus(period: 'day' | 'month', offset = 0) {
    return this.loadRowsUnlessLoading(() => DashboardService.getAssetStatus(DATE_RANGE_GETTERS[period](offset)))
  }

  loadAssetReadings(asset_id?: number) {
    return this.loadRowsUnlessLoading(() =>
      DashboardService.getAssetReadings(asset_id ? { get_all: 1, asset_id } : undefined),
    )
  }

  loadTasksOfWeek(offset = 0, page_no = 1) {
    return this.loadRowsUnlessLoading(() =>
      DashboardService.getTasks({ ...DATE_RANGE_GETTERS.week(offset), page_no, per_page: 6 }),
    )
  }

  private async loadRowsUnlessLoading(request: () => Promise<ApiReply>): Promise<unknown[] | undefined> {
    const reply = this.loading
      ? undefined
      : await this.getAcceptedReply('figures', request(), { isAccepted: containsList })
    return reply && parseListReply(reply).rows
  }
}
