import { Bookmark, Square } from 'lucide'
import { markRaw } from 'vue'
import type { CalendarEvent } from '@/common/calendar/calendarEvents'
import { CalendarPeriod } from '@/common/calendar/CalendarPeriod'
import { formatDate } from '@/common/format/dates'
import { containsList, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { toast } from '@/common/toast'
import { PMService } from '@/vantix/api/PMService'
import { parseStoredList } from '@/vantix/records/node'
import type { CalendarRow } from '@/vantix/records/workOrder'
import { openWorkOrderPage } from '@/vantix/work-orders/pageLinks'

export const STATUS_STYLES = new Map([
  ['STARTED', { label: LANG.WO_STARTED, colour: '#855200' }],
  ['OPEN', { label: LANG.WO_OPEN, colour: '#1d5ba6' }],
  ['HOLD', { label: LANG.WO_HOLD, colour: '#6f42a8' }],
  ['COMPLETED', { label: LANG.WO_COMPLETED, colour: '#1b6e3f' }],
  ['REOPEN', { label: LANG.WO_REOPEN, colour: '#0f6674' }],
  ['CANCELLED', { label: LANG.WO_CANCELLED, colour: '#b3261e' }],
  ['NOT-CREATED', { label: LANG.WO_NOT_CREATED, colour: '#66757c' }],
])

/** A work order in the calendar. Its texts are created only when needed, because a year can have very many events. */
export class DueEvent implements CalendarEvent {
  readonly startsAt: string

  constructor(
    readonly wo: CalendarRow['workorders'][number],
    private readonly pmName?: string,
  ) {
    this.startsAt = String(wo['Due Date'] ?? '')
  }

  get title(): string {
    return `${this.wo.Name ?? ''} (${this.kindLabel})`
  }

  get colour(): string {
    return this.statusStyle?.colour ?? 'var(--text)'
  }

  get icon() {
    return this.wo.breakdown ? Square : Bookmark
  }

  get detail(): string {
    return [this.wo.a, this.wo.l, this.pmName].filter(Boolean).join(' · ')
  }

  get status(): string {
    return this.statusStyle?.label ?? (this.wo.Status || LANG.OTHER_STATUS)
  }

  get hint(): string {
    return [
      `${LANG.STATUS} - ${this.status}`,
      this.kindLabel,
      `${LANG.TASK_DUE_DATE} - ${formatDate(this.startsAt)}`,
    ].join('\n')
  }

  private get statusStyle() {
    return STATUS_STYLES.get(this.wo.Status ?? '')
  }

  private get kindLabel(): string {
    return this.wo.breakdown ? LANG.BREAKDOWN : LANG.WORK_ORDER
  }
}

/** The calendar of work orders by due date. On request it also shows those that the schedules will create later. */
export class CalenderViewCompController extends Controller {
  readonly period = this.addController(new CalendarPeriod(this.getDateWise))
  readonly inputs: { category_uuid?: string; future_wo: boolean } = { future_wo: false }
  events: DueEvent[] = []
  reason?: string

  override start(): void {
    this.period.reload()
  }

  changeInputsAndReload(change: Partial<CalenderViewCompController['inputs']>): void {
    Object.assign(this.inputs, change)
    this.period.reload()
  }

  eventClicked({ wo: { 'Sequence No': number } }: DueEvent): void {
    if (number) openWorkOrderPage({ 'Sequence No': number })
    else toast('warning', LANG.WO_NOT_YET_CREATED)
  }

  private async getDateWise(): Promise<void> {
    this.events = []
    const request = PMService.getDateWiseWokOrder({ ...this.period.days, ...this.inputs })
    const outcome = await this.getReplyOrFailureReason('events', request, containsList)
    if (!outcome) return
    this.reason = outcome.reason
    if (!outcome.reply) return
    const createEvents = ({ pm, workorders }: CalendarRow) =>
      parseStoredList(workorders).map((wo) => new DueEvent(wo, pm?.pm?.Name))
    this.events = markRaw(parseListReply<CalendarRow>(outcome.reply).rows.flatMap(createEvents))
  }
}
