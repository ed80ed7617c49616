import { Controller } from '@/common/screen/Controller'
import { closeOnBack, confirmLeaving } from '@/common/ui/dialogs/backStack'
import { PPM } from '../api/legacy/constants'
import { TaskCalendarController } from './calendar/TaskCalendarController'
import { OccurrencesController } from './occurrences/OccurrencesController'
import { TaskUpdates } from './occurrences/TaskUpdates'
import type { Schedule } from './records'
import type { Saved } from './schedules/AddTaskController'
import { SchedulesController } from './schedules/SchedulesController'
import { TaskLookups } from './TaskLookups'

export type View = (typeof PPM)[keyof typeof PPM]

/** They lie over the schedule list, and Back returns to it. */
const OVER_SCHEDULES: View[] = [PPM.ADD, PPM.BREAKDOWN, PPM.UPDATE, PPM.DETAIL, PPM.PENDING]

/** The task master screen: which view shows, and the lists that outlive a change of view. */
export class PPMTaskCtrl extends Controller {
  view: View = PPM.TASK_LIST
  /** The schedule of the update and detail views. */
  chosen?: Schedule
  readonly lookups = this.addController(new TaskLookups())
  readonly updates = this.addController(new TaskUpdates(this.lookups))
  readonly occurrences = this.addController(new OccurrencesController())
  readonly schedules = this.addController(new SchedulesController())
  readonly calendar = this.addController(new TaskCalendarController())

  constructor(private readonly firstView?: unknown) {
    super()
  }

  override start(): void {
    const layer = () => OVER_SCHEDULES.includes(this.view) && this.view
    this.onEnd(closeOnBack(layer, () => this.onClickOption(PPM.LIST)))
    this.lookups.load('assets', 'taskChecklist', 'allStaff', 'staffType')
    // Another screen may have left word of the list to open with.
    const taskType = localStorage.getItem('taskType') ?? 'pending'
    localStorage.removeItem('taskType')

    const asked = Object.values(PPM).find((view) => view === this.firstView)
    if (asked) this.onClickOption(asked)
    else if (taskType === 'today') this.occurrences.show('today')
    else if (taskType === 'pending') this.occurrences.show('OPEN')
  }

  /** Asks first when that would drop a half-written schedule. */
  async changeView(view: View): Promise<void> {
    if (await confirmLeaving()) this.onClickOption(view)
  }

  onClickOption(view: View, schedule?: Schedule): void {
    // The pending view's status filter is dropped, since the schedule list has no control that would show it.
    if (view === PPM.LIST && this.schedules.filter.status) this.schedules.show({ name: '' })
    this.view = view
    this.chosen = schedule
    if (view === PPM.TASK_LIST) this.occurrences.show('OPEN')
    if (view === PPM.CALENDAR) void this.calendar.getAllMasters()
    if (view === PPM.PENDING) this.schedules.getTaskByStatus(this.schedules.month)
  }

  afterSave({ record, kind, hasLeft }: Saved): void {
    if (record.id || hasLeft) void this.schedules.pages.reload()
    if (hasLeft) return
    if (kind === 'saveAndNew') return this.onClickOption(PPM.ADD)
    if (!record.id) this.schedules.show(record.asset_id ? { asset_id: record.asset_id } : { name: record.name })
    this.onClickOption(PPM.LIST)
  }
}
