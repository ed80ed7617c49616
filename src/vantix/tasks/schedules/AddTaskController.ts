import { today } from '@/common/format/dates'
import { findCurrentVersion } from '@/common/http/current'
import { parseListReply } from '@/common/http/reply'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/laidOver'
import { getSignedInUser } from '@/common/session/session'
import { undefinedToNull } from '@/common/society/jsonFields'
import { askBeforeDiscarding } from '@/common/ui/dialogs/backStack'
import { validateForm, type Check } from '@/common/ui/inputs/checks'
import { MasterTreeService } from '@/vantix/api/legacy/MasterTreeService'
import { TaskService } from '@/vantix/api/legacy/TaskService'
import { StaffService } from '@/vantix/api/StaffService'
import { VendorService } from '@/vantix/api/VendorService'
import { openAddCategory, openAddConstant, openAddStaff } from '../dialogs'
import { saying } from '../outcome'
import type { Occurrence, Schedule } from '../records'
import type { TaskLookups } from '../TaskLookups'
import {
  contactChecks,
  editTask,
  frequencyCheck,
  scheduleBody,
  startCheck,
  type ScheduleRecord,
} from './scheduleRecord'

export interface Saved {
  record: ScheduleRecord
  kind: 'save' | 'saveAndNew'
  /** The person has turned to something else meanwhile. */
  hasLeft: boolean
}

export interface FormOptions {
  /** The one to update. */
  schedule?: Schedule
  breakdown?: boolean
  /** The short form has no defaults, checklist, contacts or quick additions. */
  short?: { assignTo: boolean }
  onSaved?: (saved: Saved) => void
}

function firstRecord({ schedule, breakdown, short }: FormOptions): ScheduleRecord {
  if (schedule) return editTask(schedule)
  const type = breakdown ? 'UNPLANNED' : 'PLANNED'
  if (short) return { type }
  return { type, start_date: today(), ...(!breakdown && { Priority: 'LOW', frequency: 'W' }) }
}

/** The form that adds or updates a schedule. */
export class AddTaskController extends Controller {
  addtaskObj: ScheduleRecord
  /** How many tasks are not done on the start date. */
  openCount = 0
  private hasLeft = false

  constructor(
    readonly lookups: TaskLookups,
    readonly options: FormOptions,
  ) {
    super()
    this.addtaskObj = firstRecord(options)
  }

  override start(): void {
    this.onEnd(() => (this.hasLeft = true))
    // The short form stands on a screen of its own; the other lies in a view, which asks by itself.
    const changed = () => Object.entries(this.addtaskObj).some(([key, value]) => key !== 'type' && value)
    if (this.options.short) this.onEnd(askBeforeDiscarding(changed, this.clear))
    this.lookups.load('taskCategory')
    if (!this.options.short) this.lookups.load('taskVendors')
  }

  async countOpenTasks(day?: string | null): Promise<void> {
    this.openCount = 0
    if (!day) return this.cancelPending('count')
    const reply = await this.acceptedReply('count', TaskService.getAllTaskBetweenDates({ from: day, to: day }))
    if (reply) this.openCount = parseListReply<Occurrence>(reply).rows.filter(({ status }) => status !== 'DONE').length
  }

  async addTask(kind: Saved['kind']): Promise<void> {
    const { addtaskObj: record, options } = this
    const { schedule } = options
    if (!validateForm(this.checks(kind))) return
    const people = options.short ? {} : this.lookups.people(record.assign_to)
    const request = async () => {
      if (!schedule) return TaskService.addTask({ ...scheduleBody(record), ...people })
      const now = await findCurrentVersion(schedule, TaskService.getAllMasters())
      return TaskService.updatePpmSchedule(
        undefinedToNull(scheduleBody(mergeChanges(editTask(now), editTask(schedule), record))),
      )
    }
    if (
      !(await this.sendWrite('save', request, saying(options.short ? undefined : LANG.REQUEST_SUBMITTED_SUCCESSFULLY)))
    )
      return
    if (!record.id) this.clear()
    options.onSaved?.({ record, kind, hasLeft: this.hasLeft })
  }

  async addCategory(): Promise<void> {
    const report = saying(fill(LANG.CATEGORY_OF_TYPE_ADDED, { type: 'TASK' }))
    const save = (category: object) => this.sendWrite('category', () => MasterTreeService.addCategory(category), report)
    if (await openAddCategory('TASK', save)) this.lookups.load('taskCategory')
  }

  async addVendor(): Promise<void> {
    const { name } = getSignedInUser()
    const request = (vendor: object) => VendorService.addVendor({ ...vendor, created_by: name, updated_by: name })
    const save = (vendor: object) => this.sendWrite('vendor', () => request(vendor), saying(LANG.VENDOR_HAS_BEEN_ADDED))
    if (await openAddConstant(LANG.VENDOR, save)) this.lookups.load('taskVendors')
  }

  async addStaff(): Promise<void> {
    this.lookups.load('roles', 'staffType', 'empStatus', 'allStaff')
    const added = await openAddStaff(
      this.lookups,
      (user) =>
        validateForm([
          [user.name.length < 3, LANG.NAME_MUST_BE_3_CHARACTERS, 'name'],
          // While there is no staff this field is disabled, and the browser does not ask for it.
          [!user.report_to, LANG.SUPERVISOR_IS_MISSSING, 'report_to'],
        ]) && this.sendWrite('staff', () => StaffService.addStaff(user), saying(LANG.STAFF_HAS_BEEN_ADDED)),
    )
    if (added) this.lookups.load('allStaff')
  }

  private clear(): void {
    this.addtaskObj = firstRecord(this.options)
  }

  /** "Save & New" skips the check of the contacts, which is the only way to save a schedule with several. */
  private checks(kind: Saved['kind']): Check[] {
    const record = this.addtaskObj
    if (this.options.short) return [startCheck(record)]
    return [startCheck(record), frequencyCheck(record), ...(kind === 'save' ? contactChecks(record) : [])]
  }
}
