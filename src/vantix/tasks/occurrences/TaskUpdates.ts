import { getYMD } from '@/common/format/calendarDays'
import { formatDate } from '@/common/format/dates'
import { parseJsonObject } from '@/common/format/decoded'
import { isSameId } from '@/common/format/lookupMaps'
import { readBeforeWrite, findCurrentVersion, findSameRecord } from '@/common/http/current'
import { isSuccess, OutdatedError, getRowsOrThrow } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/laidOver'
import { undefinedToNull } from '@/common/society/jsonFields'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { Field, Fields } from '@/common/ui/inputs/fields'
import { TaskService } from '@/vantix/api/legacy/TaskService'
import { isSameValue } from '@/vantix/forms/fieldValues'
import { saying } from '../outcome'
import type { Occurrence } from '../records'
import { isGroundStaff, type TaskLookups } from '../TaskLookups'

export const REMARKS = { type: 'lines', label: LANG.REMARKS, placeholder: LANG.ENTER_REMARKS, rows: 2 } satisfies Field

export const STAMP = 'D-MMM-YYYY h:mm A'

const nameOf = ({ task_master_id, date }: Occurrence) => `update ${task_master_id} ${date}`

type Stored = Occurrence & { id?: number }

const idOf = ({ task_id, id }: Stored) => task_id ?? id
const placeOf = ({ task_master_id, date }: Stored) => `${task_master_id} ${getYMD(date)}`

/**
 * As it is stored by now, also where it was only projected: a second record would else be made of it. What the read
 * leaves out stays as it is shown.
 */
export async function latest<Task extends Occurrence>(task: Task): Promise<Task> {
  const day = getYMD(task.date)
  const tasks = TaskService.getAllTaskBetweenDates({ from: day, to: day })
  const stored = task.task_id
    ? await findCurrentVersion<Stored>(task, tasks, idOf)
    : findSameRecord(getRowsOrThrow<Stored>(await readBeforeWrite(tasks)), task, placeOf)
  return stored ? { ...task, ...stored, task_id: idOf(stored) } : task
}

/** Empty remarks leave its own. */
const changedBy = (changes: Partial<Occurrence>, task: Occurrence): Occurrence => ({
  ...task,
  ...undefinedToNull(changes),
  remarks: changes.remarks || task.remarks,
})

/** A colleague has closed the task or handed it on since it was shown, and the changes would undo that. */
function isOverruled(task: Occurrence, now: Occurrence, changes: Partial<Occurrence>): boolean {
  const isClosed = now.status === 'DONE' && task.status !== 'DONE'
  const known = [task.assign_to, changes.assign_to]
  const isHandedOn = Boolean(now.assign_to) && !known.some((id) => isSameId(id, now.assign_to))
  if ('assign_to' in changes && (isClosed || isHandedOn)) return true
  return isClosed && Boolean(changes.status) && changes.status !== 'DONE'
}

type Actions = ReturnType<TaskUpdates['actionsOn']>

/** Every change to an occurrence, and the dialogs that ask for one. */
export class TaskUpdates extends Controller {
  constructor(readonly lookups: TaskLookups) {
    super()
  }

  isSaving(task: Occurrence): boolean {
    return this.isPending(nameOf(task))
  }

  /** The task takes the changes only once the service has. Where a colleague was faster, it shows what they have left. */
  async updateTask(task: Occurrence, changes: Partial<Occurrence>): Promise<boolean> {
    const request = async () => {
      const now = await latest(task)
      if (isOverruled(task, now, changes)) {
        Object.assign(task, now)
        // As it is now, it may call for another choice.
        delete changes.status
        delete changes.assign_to
        throw new OutdatedError(LANG.RECORD_HAS_CHANGED)
      }
      const changed = changedBy(changes, now)
      if (changes.data) {
        // Decoded in both, so that they can be compared.
        now.data = parseJsonObject(now.data)
        changed.data = mergeChanges(now.data, parseJsonObject(task.data), changes.data)
      }
      // Only the answer to a first try was lost. Another would enter the timeline twice.
      const isStored = isSameValue(changed, now) && !isSameValue(changedBy(changes, task), task)
      const reply = isStored ? { status: 'success', data: now } : await TaskService.updateTask(this.bodyOf(changed))
      if (!isSuccess(reply)) return reply
      const stored = parseJsonObject<Partial<Occurrence> & { id?: number }>((reply as { data?: unknown }).data)
      Object.assign(task, changed, {
        task_id: task.task_id ?? stored?.task_id ?? stored?.id,
        updated_at: stored?.updated_at ?? task.updated_at,
      })
      return reply
    }
    const report = { ...saying(LANG.TASK_HAS_BEEN_UPDATED), isAccepted: isSuccess, isRepeatable: true }
    return Boolean(await this.sendWrite(nameOf(task), request, report))
  }

  open(task: Occurrence) {
    return openDialog(() => import('./TaskDialog.vue'), { task, updates: this }, { size: 'lg' })
  }

  async assign(task: Occurrence, remarks?: string): Promise<void> {
    const fields = {
      staff: {
        type: 'search',
        label: LANG.STAFF,
        initialValue: task.assign_to,
        choices: () => this.lookups.staffChoices,
      },
    } satisfies Fields
    const save = (staff?: string | number) =>
      this.act('assign', task, { assign_to: Number(staff) || undefined, remarks })
    await askQuestion({ heading: task.name, fields, okLabel: LANG.SAVE, onSave: ({ staff }) => save(staff) })
  }

  async delay(task: Occurrence): Promise<void> {
    await openDialog(() => import('./DelayDialog.vue'), { task, updates: this })
  }

  async startWork(task: Occurrence): Promise<void> {
    const lines = [`${LANG.TASK_STARTED_AT} : ${formatDate(new Date(), 'DD-MMM-YY')}`]
    await askQuestion({
      heading: task.name,
      lines,
      okLabel: LANG.SAVE,
      onSave: () => this.act('startWork', task, { status: 'OPEN' }),
    })
  }

  async close(task: Occurrence): Promise<void> {
    await askQuestion({
      heading: `${LANG.CLOSE}: ${task.name}`,
      fields: { remarks: REMARKS },
      okLabel: LANG.SAVE,
      onSave: ({ remarks }) => this.act('close', task, { status: 'DONE', remarks }),
    })
  }

  /** True closes the action's dialog: also where the task, as a colleague has left it, no longer offers the action. */
  async act(action: keyof Actions, task: Occurrence, changes: Partial<Occurrence>): Promise<boolean> {
    return (await this.updateTask(task, changes)) || !this.actionsOn(task)[action]
  }

  /** Ground staff neither hand a task on nor close it from here. */
  actionsOn({ status }: Occurrence) {
    const isLive = status === 'OPEN' || status === 'PENDING'
    const mayManage = isLive && !isGroundStaff()
    return { assign: mayManage, delay: status === 'OPEN', startWork: isLive, close: mayManage }
  }

  private bodyOf(task: Occurrence) {
    const { task_id, date, task_master_id, status, remarks, assign_to, cost, stop_at, form_id } = task
    const data = parseJsonObject(task.data)
    return {
      ...{ task_id, date, task_master_id, status, remarks, assign_to, cost, stop_at, form_id },
      ...this.lookups.people(assign_to),
      data: data && JSON.stringify(data),
      start_at: formatDate(new Date(), STAMP),
    }
  }
}
