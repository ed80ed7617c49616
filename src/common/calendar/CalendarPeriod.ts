import { addnoofdays, getYMD } from '../format/calendarDays'
import { toDate, today } from '../format/dates'
import { Controller } from '../screen/Controller'

export type CalendarView = 'year' | 'month' | 'week' | 'day'

/** The first and the last day of a period, written as "YYYY-MM-DD". */
export interface Days {
  from: string
  to: string
}

/** The first day of the period that contains `day`, or of the period `steps` later. Weeks start on Sunday. */
function getPeriodStart(view: CalendarView, day: string, steps = 0): string {
  const date = toDate(day)!
  if (view === 'year') return getYMD(new Date(date.getFullYear() + steps, 0))
  if (view === 'month') return getYMD(new Date(date.getFullYear(), date.getMonth() + steps))
  return getYMD(addnoofdays(date, view === 'week' ? steps * 7 - date.getDay() : steps))
}

/**
 * The period that a `Calendar` shows. The screen itself loads the events of the first period. `loadEvents` is called
 * when the person changes the period.
 */
export class CalendarPeriod extends Controller {
  calendarView: CalendarView = 'month'
  viewDate = today()
  private loadedDays = this.days

  constructor(private readonly loadEvents: () => unknown) {
    super()
  }

  get days(): Days {
    const { calendarView, viewDate } = this
    return {
      from: getPeriodStart(calendarView, viewDate),
      to: getYMD(addnoofdays(getPeriodStart(calendarView, viewDate, 1), -1)),
    }
  }

  movePeriod(steps: number): void {
    this.viewDate = getPeriodStart(this.calendarView, this.viewDate, steps)
    this.reload()
  }

  showToday(): void {
    this.viewDate = today()
    this.reload()
  }

  /** Changes the view. Loads events only if this view shows days outside the period that was loaded last. */
  showView(view: CalendarView, day = this.viewDate): void {
    Object.assign(this, { calendarView: view, viewDate: day })
    if (this.days.from < this.loadedDays.from || this.days.to > this.loadedDays.to) this.reload()
  }

  reload(): void {
    this.loadedDays = this.days
    this.loadEvents()
  }
}
