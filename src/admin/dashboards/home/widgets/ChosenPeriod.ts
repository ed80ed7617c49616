import { today } from '@/common/format/dates'
import { getPeriodUntilToday, type NumberOrText } from './periods'
import { Widgets } from './Widgets'

/** A number of days if the period's kind is "week", a number of months for "month", or two dates for "custom". */
export type PeriodValue = NumberOrText | { startdate?: string; lastdate?: string }

export interface PeriodDates {
  previousDate: string
  currentDate: string
}

function getPeriodDates(kind?: string, value: PeriodValue = {}): PeriodDates {
  const { startdate = '', lastdate = '' } = Object(value) as Exclude<PeriodValue, NumberOrText>
  if (kind === 'custom') return { previousDate: startdate, currentDate: lastdate }
  if (kind !== 'week' && kind !== 'month') return { previousDate: today(), currentDate: today() }
  const { startDate, endDate } = getPeriodUntilToday(value as NumberOrText, kind === 'week' ? 'days' : 'months')
  return { previousDate: startDate, currentDate: endDate }
}

/**
 * The period that a widget used last. Another widget can change it while yours loads its data, because all widgets
 * share it. So use the dates that `getdateWise` returns.
 */
export class ChosenPeriod extends Widgets {
  previousDate?: string
  currentDate?: string

  getdateWise(kind?: string, value?: PeriodValue): PeriodDates {
    const dates = getPeriodDates(kind, value)
    Object.assign(this, dates)
    return dates
  }
}
