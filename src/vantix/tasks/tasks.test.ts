import { refusal } from '@demo/core/route'
import { dayFromToday } from '@demo/core/sampleHelpers'
import { NO_REPLY } from '@demo/createDemoSite'
import { CHECKLIST_FORM } from '@demo/tasks/records'
import { describe, expect, test, vi } from 'vitest'
import {
  answerDialog,
  demo,
  expectLogged,
  waitUntilSettled,
  getTopmostDialogProps,
  startController,
  getShownMessages,
  waitOneTurn,
} from '@/common/testing/harness'
import { addOpenView, closeTopmostView, hasUnsavedChanges } from '@/common/ui/dialogs/backStack'
import { PPM } from '../api/legacy/constants'
import { TaskService } from '../api/legacy/TaskService'
import { signInOnSite } from '../api/testing/signInOnSite'
import { countClosedTasksByDay, replaceTasksOnDays } from './calendar/calendarTasks'
import { openAddPPMCategory } from './dialogs'
import { TaskDialogController } from './occurrences/TaskDialogController'
import { formatTurnaround } from './occurrences/turnaround'
import { PPMTaskCtrl } from './PPMTaskCtrl'
import type { TaskOccurrence } from './records'
import { getNextDates } from './recurrence'
import { AddTaskController } from './schedules/AddTaskController'
import { ImportTasksController } from './schedules/ImportTasksController'
import { createScheduleRequestBody, toWeekNumber, createRecordWithActiveFlag } from './schedules/scheduleRecord'

const getLastBody = (path: string) => demo.requests.findLast((call) => call.path.endsWith(path))?.body

function openTaskScreen(view?: string) {
  signInOnSite('admin')
  return startController(new PPMTaskCtrl(view))
}

describe('the tasks that are calculated from a schedule', () => {
  test.each([
    ['2024-01-31', 'M', 1, '2024-01-01', '2024-04-30', ['2024-02-29', '2024-03-29', '2024-04-29']],
    ['2023-01-31', 'M', 1, '2023-02-01', '2023-03-31', ['2023-02-28', '2023-03-28']],
    ['2024-02-29', 'Y', 1, '2027-01-01', '2028-12-31', ['2027-02-28', '2028-02-28']],
    ['2024-03-04', 'W', 1, '2024-03-01', '2024-03-31', ['2024-03-11', '2024-03-18', '2024-03-25']],
    ['2023-01-01', 'D', 1, '2024-05-15', '2024-06-30', ['2024-05-15', '2024-05-16']],
    ['2024-01-15', 'q', '1', '2024-01-01', '2024-07-31', ['2024-04-15', '2024-07-15']],
    ['2024-01-15', 'X', 2, '2024-01-01', '2024-04-30', ['2024-03-15']],
    ['2024-01-15', 'M', 0, '2024-01-01', '2024-12-31', []],
    ['2024-07-31 09:00:00', 'M', 1, '2024-08-01', '2024-08-31', ['2024-08-31']],
  ])('from %s, %s times %s', (start_date, frequency, recurring, from, to, dates) => {
    expect(getNextDates({ start_date, frequency, recurring }, from, to)).toEqual(dates)
  })

  test('a stored task replaces the projected one, and the tasks of other months are kept', () => {
    const masters = [
      { id: 1, name: 'Pump', start_date: '2024-01-10', frequency: 'M', recurring: 1 },
      { id: 2, name: 'Gate', start_date: '2024-06-01' },
    ]
    const stored = [1, 99].map((task_master_id) => ({ task_master_id, date: '2024-02-10', status: 'DONE' }))
    const february = replaceTasksOnDays([], { from: '2024-02-01', to: '2024-02-29' }, stored, masters)
    const both = replaceTasksOnDays(february, { from: '2024-03-01', to: '2024-03-31' }, [], masters)
    expect(countClosedTasksByDay(both).rows).toEqual([
      { name: 'Pump', closedCountByDay: { '2024-02-10': 1, '2024-03-10': 0 } },
      { name: 'Gate', closedCountByDay: { '2024-06-01': 0 } },
    ])
  })
})

test('a date is converted to its week number, and a week number is unchanged', () => {
  expect(['2024-01-06', '2024-01-07', '2026-03-05', '10'].map(toWeekNumber)).toEqual(['01', '02', '10', '10'])
})

test('deactivating a schedule keeps its data and contacts', () => {
  const notifications = '{"emails":["a@x.in","b@x.in"],"phone_nos":"","esc_emails":"","esc_phone_nos":["9"]}'
  const listed = { id: 4, name: 'Pump', frequency: 'm', notifications, data: '{"vendor":"V","start_week":"10"}' }
  const body = createScheduleRequestBody(createRecordWithActiveFlag(listed, 0))
  expect(body).toMatchObject({
    notifications,
    vendor: 'V',
    start_week: '10',
    frequency: 'M',
    active: 0,
    task_master_id: 4,
  })
  expect(body).not.toHaveProperty('data')
})

test.each([
  ['desk', '9876543210'],
  ['a@x.in,b@x.in', '9876543210'],
  ['a@x.in', '5876543210'],
])('"Save" refuses the contacts %s and %s, but "Save & New" accepts them', async (emails, phones) => {
  const form = new AddTaskController((await openTaskScreen()).lookups, {})
  Object.assign(form.addtaskObj, { name: 'Pump', emails, phones })
  await form.addTask('save')
  expect(getLastBody('addtask')).toBeUndefined()
  await form.addTask('saveAndNew')
  expect(JSON.parse(getLastBody('addtask')?.notifications)).toMatchObject({
    emails: emails.split(','),
    phone_nos: [phones],
  })
})

test('the short form asks before it is left with unsaved input', async () => {
  const form = await startController(
    new AddTaskController((await openTaskScreen()).lookups, { shortFormOptions: { assignTo: false } }),
  )
  expect(hasUnsavedChanges()).toBe(false)
  form.addtaskObj.name = 'Pump'
  closeTopmostView()
  await answerDialog({})
  expect([form.addtaskObj, hasUnsavedChanges()]).toEqual([{ type: 'PLANNED' }, false])
})

test('a new category is passed to the save function with its type, and with its name as `Name`', async () => {
  const saved: object[] = []
  void openAddPPMCategory('PPM', (category) => saved.push(category))
  await answerDialog({ name: 'Civil', remark: 'Walls' })
  expect(saved).toEqual([{ type: 'PPM', Name: 'Civil', remark: 'Walls' }])
})

test('the fields of a newly assigned checklist are loaded', async () => {
  const { occurrences, updates } = await openTaskScreen()
  const task = occurrences.pages.rows.find(({ form_id }) => !form_id)!
  const dialog = new TaskDialogController(task, updates)
  await dialog.addtaskchecklist(CHECKLIST_FORM)
  expect(getLastBody('addtaskchecklist')).toMatchObject({ task_id: task.task_id, form_id: CHECKLIST_FORM, order: 0 })
  expect(dialog.checklist.value).toHaveLength(3)
})

test('a turnaround time of more than a month is shown in days', () => {
  const task = { name: '', task_master_id: 1, date: '', status: 'OPEN', created_at: '2024-01-01 00:00:00' }
  expect(formatTurnaround(task, new Date('2024-02-10T00:30:00Z'))).toBe('40D')
  expect(formatTurnaround({ ...task, status: 'DONE', updated_at: '2024-01-01 05:10:00' })).toBe('5H')
})

test('the list that another screen has stored as `taskType` opens first, but only once', async () => {
  localStorage.setItem('taskType', 'today')
  const { occurrences } = await openTaskScreen()
  expect(occurrences.activeFilter).toBe('today')
  expect(localStorage.getItem('taskType')).toBeNull()
})

test('if closing a task is refused, the task is unchanged and the dialog stays open', async () => {
  const { occurrences, updates } = await openTaskScreen()
  const task = occurrences.pages.rows[0]!
  const restoreService = demo.setReply('POST ppm/v1/society/12/updatetaskstatus', refusal('Not yours.'))
  void updates.openTaskClosingDialog(task)
  await answerDialog({ remarks: 'Done' })
  expect([task.status, task.remarks, getShownMessages()]).toEqual(['OPEN', undefined, ['error: Not yours.']])

  restoreService()
  await answerDialog({ remarks: 'Done' })
  expect(task).toMatchObject({ status: 'DONE', remarks: 'Done' })
})

test('the task dialog asks before it is left with unsaved edits in a hidden tab', async () => {
  const { occurrences, updates } = await openTaskScreen()
  const task = occurrences.pages.rows[0]!
  void updates.openTaskDialog(task)
  const dialog = await startController(new TaskDialogController(task, updates))
  task.cost = '450.00'
  dialog.draft = { ...dialog.draft, cost: 450 }
  expect(hasUnsavedChanges(), 'by the form itself').toBe(false)
  dialog.draft = { ...dialog.draft, remarks: 'Valve stuck' }
  dialog.showTab('photo')
  expect(hasUnsavedChanges()).toBe(true)
  await dialog.saveEdits()
  expect(hasUnsavedChanges()).toBe(false)
})

test('a save in the task dialog keeps the changes of a quick action and of a colleague', async () => {
  const { occurrences, updates } = await openTaskScreen()
  const task = occurrences.pages.rows[0]!
  const dialog = new TaskDialogController(task, updates)
  dialog.draft = { ...dialog.draft, cost: 90 }
  await updates.updateTask(task, { status: 'PENDING', remarks: 'No parts' })
  await TaskService.updateTask({ task_id: task.task_id, assign_to: 11 })
  await dialog.saveEdits()
  const expectedFields = { status: 'PENDING', remarks: 'No parts', assign_to: 11 }
  expect(getLastBody('updatetaskstatus')).toMatchObject({ cost: 90, ...expectedFields })
})

test('if a colleague has reassigned or closed the task, this is shown first, and the dialog closes when its action is no longer possible', async () => {
  expectLogged(/changed in the meantime/)
  const { occurrences, updates } = await openTaskScreen()
  const task = occurrences.pages.rows[0]!
  const { task_id } = task
  void updates.openAssignDialog(task)
  await TaskService.updateTask({ task_id, assign_to: 12 })
  await answerDialog({ staff: 3 })
  expect([task.assign_to, Boolean(getTopmostDialogProps())]).toEqual([12, true])

  await TaskService.updateTask({ task_id, status: 'DONE' })
  await answerDialog({ staff: 3 })
  expect([task.status, getTopmostDialogProps()]).toEqual(['DONE', undefined])
  expect(getLastBody('updatetaskstatus')).toEqual({ task_id, status: 'DONE' })
})

test.each([
  ['close', { status: 'DONE', remarks: 'Done' }],
  ['photo', { data: { before: ['https://files.example/pump.jpg'] } }],
] as const)('a change is not sent again if only its response was lost: %s', async (_, changes) => {
  expectLogged(/unreachable/)
  const { occurrences, updates } = await openTaskScreen()
  const task = { ...occurrences.pages.rows[0]! }
  const route = 'POST ppm/v1/society/12/updatetaskstatus'
  const reconnect = demo.setReply(route, (_, usual) => (usual(), NO_REPLY))
  const save = () => updates.updateTask(task, { ...changes })
  expect(await save()).toBe(false)
  reconnect()
  expect([await save(), demo.getBodies(route).length]).toEqual([true, 1])
  expect(task).toMatchObject(changes)
})

test('a task that is closed while its reassignment is pending keeps the new assignee', async () => {
  const { occurrences, updates } = await openTaskScreen()
  const task = occurrences.pages.rows[0]!
  const release = demo.holdReplies('POST ppm/v1/society/12/updatetaskstatus')
  const form = addOpenView(() => form.remove())
  const reassignment = updates.updateTask(task, { assign_to: 12 })
  await vi.waitFor(() => expect(getLastBody('updatetaskstatus')).toBeDefined())
  await form.askAndClose()
  const completion = updates.updateTask(task, { status: 'DONE' })
  await waitOneTurn()
  release()
  expect(await Promise.all([reassignment, completion])).toEqual([true, true])
  expect(getLastBody('updatetaskstatus')).toMatchObject({ assign_to: 12, status: 'DONE' })
})

test('the assignee of a task and the asset of a schedule can be removed', async () => {
  const { occurrences, updates, lookups } = await openTaskScreen()
  const task = occurrences.pages.rows.find(({ assign_to }) => assign_to)!
  void updates.openAssignDialog(task)
  await answerDialog({ staff: undefined })
  expect(getLastBody('updatetaskstatus')).toMatchObject({ assign_to: null, staff_name: null, date: task.date })

  const form = new AddTaskController(lookups, {
    schedule: { id: 3, name: 'Pump', start_date: '2024-01-10', asset_id: 1 },
  })
  form.addtaskObj = { ...form.addtaskObj, asset_id: undefined }
  await form.addTask('saveAndNew')
  expect(getLastBody('updatetask')).toMatchObject({ id: 3, asset_id: null })
})

test('the calendar is updated after a task was completed or deleted', async () => {
  const { calendar } = await openTaskScreen(PPM.CALENDAR)
  calendar.period.showView('month', dayFromToday(7))
  await waitUntilSettled()
  const findWeeklyTask = () =>
    calendar.getTasksOnDay(dayFromToday(7)).find(({ task_master_id }) => task_master_id === 3)
  const { task_master_id, date } = findWeeklyTask()!
  void calendar.openChangeStatus(findWeeklyTask()!)
  await TaskService.updateTask({ task_master_id, date, status: 'PENDING' })
  await answerDialog({})
  await waitUntilSettled()
  expect(findWeeklyTask()?.status).toBe('DONE')
  const { data } = await TaskService.getAllTaskBetweenDates({ from: dayFromToday(7), to: dayFromToday(7) })
  expect((data as TaskOccurrence[]).filter((task) => task.task_master_id === 3)).toHaveLength(1)

  void calendar.deleteTask(findWeeklyTask()!)
  await answerDialog({})
  await waitUntilSettled()
  expect(calendar.occurrences.filter(({ task_master_id }) => task_master_id === 3)).toEqual([])
})

test('only an Excel file is imported, and its errors are listed', async () => {
  signInOnSite('admin')
  const sheet = new ImportTasksController()
  sheet.setFile(new File([''], 'tasks.csv'))
  await sheet.importTask()
  expect(demo.requests).toEqual([])

  sheet.setFile(new File([''], 'with.error.XLSX'))
  await sheet.importTask()
  expect(getTopmostDialogProps()!.lines).toContain('Row 3 Missing Name ')
})
