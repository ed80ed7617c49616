import type { CalendarEvent } from '@/common/calendar/calendarEvents'
import { CalendarPeriod } from '@/common/calendar/CalendarPeriod'
import { getYMD } from '@/common/format/calendarDays'
import { formatDate } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { AMCService } from '../api/AMCService'
import type { Contract, ContractRow } from '../records/contract'

export const CONTRACT_TYPES = [
  { label: 'COMPREHENSIVE', colour: '#1b6e3f' },
  { label: 'NON COMPREHENSIVE', colour: '#1d5ba6' },
  { label: 'SEMI COMPREHENSIVE', colour: '#855200' },
]

const OTHER_TYPE_COLOUR = '#57676e'

function toCalendarEvent({ Name, Type, Vendor, Asset, From, To }: Contract): CalendarEvent {
  const facts = [
    [LANG.TYPE, Type],
    [LANG.VENDOR, Vendor],
    [LANG.ASSET, Asset],
    [LANG.TASK_DUE_DATE, formatDate(To)],
  ]
  return {
    title: Type ? `${Name} - (${Type})` : Name,
    startsAt: getYMD(From) || getYMD(To),
    endsAt: getYMD(To) || undefined,
    colour: CONTRACT_TYPES.find(({ label }) => label === Type)?.colour ?? OTHER_TYPE_COLOUR,
    hint: facts.map(([label, value]) => `${label} - ${value ?? ''}`).join('\n'),
  }
}

export class AmcCalenderViewCompController extends Controller {
  readonly period: CalendarPeriod = this.addController(new CalendarPeriod(() => this.contracts.load()))
  readonly contracts = this.addController(
    new LoadedRecord(() => AMCService.getAmcByDates(this.period.days), getRowsIfList<ContractRow>),
  )

  override start(): void {
    this.period.reload()
  }

  get events(): CalendarEvent[] {
    return (this.contracts.value ?? []).map(({ amc }) => toCalendarEvent(amc))
  }
}
