import { getYMD } from '@/common/format/calendarDays'
import { formatDate } from '@/common/format/dates'
import { parseJsonObject } from '@/common/format/parseJson'
import { isSameId } from '@/common/format/lookupMaps'
import { loadOrThrow, findCurrentVersion, findSameRecord } from '@/common/http/currentVersion'
import { isSuccess, OutdatedError, getRowsOrThrow } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { undefinedToNull } from '@/common/society/jsonFields'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { Field, Fields } from '@/common/ui/inputs/fields'
import { TaskService } from '@/vantix/api/legacy/TaskService'
import { isSameValue } from '@/vantix/forms/fieldValues'
import { createSendOptions } from '../createSendOptions'
import type { TaskOccurrence } from '../records'
import { isGroundStaff, type TaskLookups } from '../TaskLookups'

export const REMARKS = { type: 'lines', label: LANG.REMARKS, placeholder: LANG.ENTER_REMARKS, rows: 2 } satisfies Field

export const TIME_FORMAT = 'D-MMM-YYYY h:mm A'

const getRequestName = ({ task_master_id, date }: TaskOccurrence) => `update ${task_master_id} ${date}`

type StoredTask = TaskOccurrence & { id?: number }

const getTaskId = ({ task_id, id }: StoredTask) => task_id ?? id
const getScheduleAndDay = ({ task_master_id, date }: StoredTask) => `${task_master_id} ${getYMD(date)}`

/**
 * Returns the task with its latest stored values. A task that was calculated from its schedule has no id until it is
 * stored. Without the id of a stored task, an update would create a second record.
 */
export async function loadLatestTask<Task extends TaskOccurrence>(task: Task): Promise<Task> {
  const day = getYMD(task.date)
  const tasks = TaskService.getAllTaskBetweenDates({ from: day, to: day })
  const storedTask = task.task_id
    ? await findCurrentVersion<StoredTask>(task, tasks, getTaskId)
    : findSameRecord(getRowsOrThrow<StoredTask>(await loadOrThrow(tasks)), task, getScheduleAndDay)
  return storedTask ? { ...task, ...storedTask, task_id: getTaskId(storedTask) } : task
}

const applyChanges = (changes: Partial<TaskOccurrence>, task: TaskOccurrence): TaskOccurrence => ({
  ...task,
  ...undefinedToNull(changes),
  // The forms don't contain the stored remarks, so an empty text doesn't mean that the person has deleted them.
  remarks: changes.remarks || task.remarks,
})

/** Returns whether a colleague has closed or reassigned the task since it was loaded, and `changes` would undo that. */
function wouldUndoNewerChange(
  task: TaskOccurrence,
  latestTask: TaskOccurrence,
  changes: Partial<TaskOccurrence>,
): boolean {
  const wasClosed = latestTask.status === 'DONE' && task.status !== 'DONE'
  const expectedAssignees = [task.assign_to, changes.assign_to]
  const wasReassigned =
    Boolean(latestTask.assign_to) && !expectedAssignees.some((id) => isSameId(id, latestTask.assign_to))
  if ('assign_to' in changes && (wasClosed || wasReassigned)) return true
  return wasClosed && Boolean(changes.status) && changes.status !== 'DONE'
}

type AllowedActions = ReturnType<TaskUpdates['getAllowedActions']>

/** Saves changes to tasks, and opens the dialogs in which the person enters them. */
export class TaskUpdates extends Controller {
  constructor(readonly lookups: TaskLookups) {
    super()
  }

  isSaving(task: TaskOccurrence): boolean {
    return this.isPending(getRequestName(task))
  }

  /**
   * Changes `task` only after the service has accepted the changes. If they would undo a colleague's change, nothing is
   * sent and `task` gets the latest values.
   */
  async updateTask(task: TaskOccurrence, changes: Partial<TaskOccurrence>): Promise<boolean> {
    const request = async () => {
      const latestTask = await loadLatestTask(task)
      if (wouldUndoNewerChange(task, latestTask, changes)) {
        Object.assign(task, latestTask)
        // The person must choose these again, because the latest values may require a different choice.
        delete changes.status
        delete changes.assign_to
        throw new OutdatedError(LANG.RECORD_HAS_CHANGED)
      }
      const changedTask = applyChanges(changes, latestTask)
      if (changes.data) {
        // The stored `data` is JSON text, but `mergeChanges` and the comparison below need an object.
        latestTask.data = parseJsonObject(latestTask.data)
        changedTask.data = mergeChanges(latestTask.data, parseJsonObject(task.data), changes.data)
      }
      // If all values are already stored, only the response to an earlier request was lost. A second request would add
      // a second entry to the timeline.
      const isAlreadyStored = isSameValue(changedTask, latestTask) && !isSameValue(applyChanges(changes, task), task)
      const reply = isAlreadyStored
        ? { status: 'success', data: latestTask }
        : await TaskService.updateTask(this.createUpdateRequestBody(changedTask))
      if (!isSuccess(reply)) return reply
      const storedFields = parseJsonObject<Partial<TaskOccurrence> & { id?: number }>(
        (reply as { data?: unknown }).data,
      )
      Object.assign(task, changedTask, {
        task_id: task.task_id ?? storedFields?.task_id ?? storedFields?.id,
        updated_at: storedFields?.updated_at ?? task.updated_at,
      })
      return reply
    }
    const sendOptions = { ...createSendOptions(LANG.TASK_HAS_BEEN_UPDATED), isAccepted: isSuccess, isRepeatable: true }
    return Boolean(await this.sendWrite(getRequestName(task), request, sendOptions))
  }

  openTaskDialog(task: TaskOccurrence) {
    return openDialog(() => import('./TaskDialog.vue'), { task, updates: this }, { size: 'lg' })
  }

  async openAssignDialog(task: TaskOccurrence, remarks?: string): Promise<void> {
    const fields = {
      staff: {
        type: 'search',
        label: LANG.STAFF,
        initialValue: task.assign_to,
        choices: () => this.lookups.staffChoices,
      },
    } satisfies Fields
    const save = (staff?: string | number) =>
      this.saveTaskChanges('assign', task, { assign_to: Number(staff) || undefined, remarks })
    await openPrompt({ heading: task.name, fields, okLabel: LANG.SAVE, onSave: ({ staff }) => save(staff) })
  }

  async openDelayDialog(task: TaskOccurrence): Promise<void> {
    await openDialog(() => import('./DelayDialog.vue'), { task, updates: this })
  }

  async openStartDialog(task: TaskOccurrence): Promise<void> {
    const lines = [`${LANG.TASK_STARTED_AT} : ${formatDate(new Date(), 'DD-MMM-YY')}`]
    await openPrompt({
      heading: task.name,
      lines,
      okLabel: LANG.SAVE,
      onSave: () => this.saveTaskChanges('startWork', task, { status: 'OPEN' }),
    })
  }

  async openTaskClosingDialog(task: TaskOccurrence): Promise<void> {
    await openPrompt({
      heading: `${LANG.CLOSE}: ${task.name}`,
      fields: { remarks: REMARKS },
      okLabel: LANG.SAVE,
      onSave: ({ remarks }) => this.saveTaskChanges('close', task, { status: 'DONE', remarks }),
    })
  }

  /** Returns whether the dialog can close: the action is saved, or no longer possible after a colleague's change. */
  async saveTaskChanges(
    action: keyof AllowedActions,
    task: TaskOccurrence,
    changes: Partial<TaskOccurrence>,
  ): Promise<boolean> {
    return (await this.updateTask(task, changes)) || !this.getAllowedActions(task)[action]
  }

  getAllowedActions({ status }: TaskOccurrence) {
    const isUnfinished = status === 'OPEN' || status === 'PENDING'
    const canManage = isUnfinished && !isGroundStaff()
    return { assign: canManage, delay: status === 'OPEN', startWork: isUnfinished, close: canManage }
  }

  private createUpdateRequestBody(task: TaskOccurrence) {
    const { task_id, date, task_master_id, status, remarks, assign_to, cost, stop_at, form_id } = task
    const data = parseJsonObject(task.data)
    return {
      ...{ task_id, date, task_master_id, status, remarks, assign_to, cost, stop_at, form_id },
      ...this.lookups.getAuthorAndAssigneeFields(assign_to),
      data: data && JSON.stringify(data),
      start_at: formatDate(new Date(), TIME_FORMAT),
    }
  }
}
