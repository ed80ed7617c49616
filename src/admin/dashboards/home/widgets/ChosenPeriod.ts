import { today } from '@/common/format/dates'
import { lookBack, type Count } from './periods'
import { Widgets } from './Widgets'

/** For "week" a number of days, for "month" one of months, and for "custom" the dates themselves. */
export type PeriodValue = Count | { startdate?: string; lastdate?: string }

export interface Dates {
  previousDate: string
  currentDate: string
}

function datesOf(kind?: string, value: PeriodValue = {}): Dates {
  const { startdate = '', lastdate = '' } = Object(value) as Exclude<PeriodValue, Count>
  if (kind === 'custom') return { previousDate: startdate, currentDate: lastdate }
  if (kind !== 'week' && kind !== 'month') return { previousDate: today(), currentDate: today() }
  const { startDate, endDate } = lookBack(value as Count, kind === 'week' ? 'days' : 'months')
  return { previousDate: startDate, currentDate: endDate }
}

/** The period that any widget last asked for. Widgets use what `getdateWise` returns, since all share these fields. */
export class ChosenPeriod extends Widgets {
  previousDate?: string
  currentDate?: string

  getdateWise(kind?: string, value?: PeriodValue): Dates {
    const dates = datesOf(kind, value)
    Object.assign(this, dates)
    return dates
  }
}
