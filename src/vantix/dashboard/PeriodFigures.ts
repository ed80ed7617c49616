import { addnoofdays, getYMD } from '@/common/format/calendarDays'
import { containsList, parseListReply, type ApiReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { DashboardService, type Days } from '../api/legacy/DashboardService'

const daysOf = (first?: Date, last = first): Days => ({ start_date: getYMD(first), end_date: getYMD(last) })

/** The periods that lie so many steps from the present one. */
export const PERIODS = {
  day: (step: number, now = new Date()) => daysOf(addnoofdays(now, step)),
  /** On a Sunday, the present week is the one that begins next day. */
  week(step: number, now = new Date()) {
    const monday = addnoofdays(now, 1 - now.getDay() + 7 * step)
    return daysOf(monday, addnoofdays(monday, 6))
  },
  month(step: number, now = new Date()) {
    const [year, month] = [now.getFullYear(), now.getMonth() + step]
    return daysOf(new Date(year, month, 1), new Date(year, month + 1, 0))
  },
}

/** Consumption, readings and tasks by period, which no view shows yet. While one is read, no other starts. */
export class PeriodFigures extends Controller {
  getAssetStatus(period: 'day' | 'month', step = 0) {
    return this.alone(() => DashboardService.getAssetStatus(PERIODS[period](step)))
  }

  getAssetReadings(asset_id?: number) {
    return this.alone(() => DashboardService.getAssetReadings(asset_id ? { get_all: 1, asset_id } : undefined))
  }

  getTasksOfWeek(step = 0, page_no = 1) {
    return this.alone(() => DashboardService.getTasks({ ...PERIODS.week(step), page_no, per_page: 6 }))
  }

  private async alone(request: () => Promise<ApiReply>): Promise<unknown[] | undefined> {
    const reply = this.loading
      ? undefined
      : await this.acceptedReply('figures', request(), { isAccepted: containsList })
    return reply && parseListReply(reply).rows
  }
}
