import { today } from '@/common/format/dates'
import { findCurrentVersion } from '@/common/http/currentVersion'
import { parseListReply } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { getSignedInUser } from '@/common/session/session'
import { undefinedToNull } from '@/common/society/jsonFields'
import { askBeforeDiscarding } from '@/common/ui/dialogs/backStack'
import { validateForm, type Check } from '@/common/ui/inputs/checks'
import { MasterTreeService } from '@/vantix/api/legacy/MasterTreeService'
import { TaskService } from '@/vantix/api/legacy/TaskService'
import { StaffService } from '@/vantix/api/StaffService'
import { VendorService } from '@/vantix/api/VendorService'
import { openAddCategory, openAddConstant, openAddStaff } from '../dialogs'
import { createSendOptions } from '../createSendOptions'
import type { TaskOccurrence, Schedule } from '../records'
import type { TaskLookups } from '../TaskLookups'
import {
  createContactChecks,
  editTask,
  createFrequencyCheck,
  createScheduleRequestBody,
  createStartCheck,
  type ScheduleRecord,
} from './scheduleRecord'

export interface SavedSchedule {
  record: ScheduleRecord
  saveMode: 'save' | 'saveAndNew'
  /** The person left the form before the save was finished. */
  isFormClosed: boolean
}

export interface ScheduleFormOptions {
  schedule?: Schedule
  isBreakdown?: boolean
  /** The short form has no default values, checklist, contacts or buttons for quick additions. */
  shortFormOptions?: { assignTo: boolean }
  onSaved?: (saved: SavedSchedule) => void
}

function createInitialRecord({ schedule, isBreakdown, shortFormOptions }: ScheduleFormOptions): ScheduleRecord {
  if (schedule) return editTask(schedule)
  const type = isBreakdown ? 'UNPLANNED' : 'PLANNED'
  if (shortFormOptions) return { type }
  return { type, start_date: today(), ...(!isBreakdown && { Priority: 'LOW', frequency: 'W' }) }
}

/** The form that adds or updates a schedule. */
export class AddTaskController extends Controller {
  addtaskObj: ScheduleRecord
  /** The number of unfinished tasks on the start date. */
  openCount = 0
  private isClosed = false

  constructor(
    readonly lookups: TaskLookups,
    readonly options: ScheduleFormOptions,
  ) {
    super()
    this.addtaskObj = createInitialRecord(options)
  }

  override start(): void {
    this.onEnd(() => (this.isClosed = true))
    // The short form is a page of its own, so it must ask before it is left. The full form is in a view that asks.
    const hasInput = () => Object.entries(this.addtaskObj).some(([key, value]) => key !== 'type' && value)
    if (this.options.shortFormOptions) this.onEnd(askBeforeDiscarding(hasInput, this.resetRecord))
    this.lookups.loadLists('taskCategory')
    if (!this.options.shortFormOptions) this.lookups.loadLists('taskVendors')
  }

  async countOpenTasks(day?: string | null): Promise<void> {
    this.openCount = 0
    if (!day) return this.cancelReadsAndTimers('count')
    const reply = await this.getAcceptedReply('count', TaskService.getAllTaskBetweenDates({ from: day, to: day }))
    if (reply)
      this.openCount = parseListReply<TaskOccurrence>(reply).rows.filter(({ status }) => status !== 'DONE').length
  }

  async addTask(saveMode: SavedSchedule['saveMode']): Promise<void> {
    const { addtaskObj: record, options } = this
    const { schedule } = options
    if (!validateForm(this.createChecks(saveMode))) return
    const authorAndStaff = options.shortFormOptions ? {} : this.lookups.getAuthorAndAssigneeFields(record.assign_to)
    const addOrUpdateSchedule = async () => {
      if (!schedule) return TaskService.addTask({ ...createScheduleRequestBody(record), ...authorAndStaff })
      const latestSchedule = await findCurrentVersion(schedule, TaskService.getAllMasters())
      return TaskService.updatePpmSchedule(
        undefinedToNull(createScheduleRequestBody(mergeChanges(editTask(latestSchedule), editTask(schedule), record))),
      )
    }
    if (
      !(await this.sendWrite(
        'save',
        addOrUpdateSchedule,
        createSendOptions(options.shortFormOptions ? undefined : LANG.REQUEST_SUBMITTED_SUCCESSFULLY),
      ))
    )
      return
    if (!record.id) this.resetRecord()
    options.onSaved?.({ record, saveMode, isFormClosed: this.isClosed })
  }

  async addCategory(): Promise<void> {
    const sendOptions = createSendOptions(insertValues(LANG.CATEGORY_OF_TYPE_ADDED, { type: 'TASK' }))
    const saveCategory = (category: object) =>
      this.sendWrite('category', () => MasterTreeService.addCategory(category), sendOptions)
    if (await openAddCategory('TASK', saveCategory)) this.lookups.loadLists('taskCategory')
  }

  async addVendor(): Promise<void> {
    const { name } = getSignedInUser()
    const sendVendor = (vendor: object) => VendorService.addVendor({ ...vendor, created_by: name, updated_by: name })
    const saveVendor = (vendor: object) =>
      this.sendWrite('vendor', () => sendVendor(vendor), createSendOptions(LANG.VENDOR_HAS_BEEN_ADDED))
    if (await openAddConstant(LANG.VENDOR, saveVendor)) this.lookups.loadLists('taskVendors')
  }

  async addStaff(): Promise<void> {
    this.lookups.loadLists('roles', 'staffType', 'empStatus', 'allStaff')
    const isAdded = await openAddStaff(
      this.lookups,
      (staff) =>
        validateForm([
          [staff.name.length < 3, LANG.NAME_MUST_BE_3_CHARACTERS, 'name'],
          // Checked here too: without any staff the field is disabled, and the browser doesn't check disabled fields.
          [!staff.report_to, LANG.SUPERVISOR_IS_MISSSING, 'report_to'],
        ]) && this.sendWrite('staff', () => StaffService.addStaff(staff), createSendOptions(LANG.STAFF_HAS_BEEN_ADDED)),
    )
    if (isAdded) this.lookups.loadLists('allStaff')
  }

  private resetRecord(): void {
    this.addtaskObj = createInitialRecord(this.options)
  }

  /**
   * The contact checks allow only one email address and one phone number. They are skipped for "Save & New", so that
   * the person can enter several, separated by commas.
   */
  private createChecks(saveMode: SavedSchedule['saveMode']): Check[] {
    const record = this.addtaskObj
    if (this.options.shortFormOptions) return [createStartCheck(record)]
    return [
      createStartCheck(record),
      createFrequencyCheck(record),
      ...(saveMode === 'save' ? createContactChecks(record) : []),
    ]
  }
}
