import { addnoofdays, getYMD } from '../format/calendarDays'
import { toDate, today } from '../format/dates'
import { Controller } from '../screen/Controller'

export type CalendarUnit = 'year' | 'month' | 'week' | 'day'

/** The first and the last day, as "YYYY-MM-DD". */
export interface Days {
  from: string
  to: string
}

/** The first day of the year, month, week or day that lies `steps` from the one of `day`. Weeks start on Sunday. */
function startOf(unit: CalendarUnit, day: string, steps = 0): string {
  const date = toDate(day)!
  if (unit === 'year') return getYMD(new Date(date.getFullYear() + steps, 0))
  if (unit === 'month') return getYMD(new Date(date.getFullYear(), date.getMonth() + steps))
  return getYMD(addnoofdays(date, unit === 'week' ? steps * 7 - date.getDay() : steps))
}

/** The period that a `Calendar` shows. Its screen loads the events of `days` at the start, and whenever `load` runs. */
export class CalendarPeriod extends Controller {
  calendarView: CalendarUnit = 'month'
  viewDate = today()
  private asked = this.days

  constructor(private readonly load: () => unknown) {
    super()
  }

  get days(): Days {
    const { calendarView, viewDate } = this
    return { from: startOf(calendarView, viewDate), to: getYMD(addnoofdays(startOf(calendarView, viewDate, 1), -1)) }
  }

  move(steps: number): void {
    this.viewDate = startOf(this.calendarView, this.viewDate, steps)
    this.reload()
  }

  toToday(): void {
    this.viewDate = today()
    this.reload()
  }

  /** Loads only when the view reaches beyond what was asked for last. */
  show(unit: CalendarUnit, day = this.viewDate): void {
    Object.assign(this, { calendarView: unit, viewDate: day })
    if (this.days.from < this.asked.from || this.days.to > this.asked.to) this.reload()
  }

  /** For a changed filter, and after a failure. */
  reload(): void {
    this.asked = this.days
    this.load()
  }
}
