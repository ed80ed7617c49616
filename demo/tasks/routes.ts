/*
 * Serves the maintenance schedules, the tasks that arise from them, and the comments, checklists,
 * categories and vendors around them. Schedules go through the shared handlers, while tasks are
 * joined with their schedule at each read, so a changed schedule shows in its tasks at once.
 * Updating a task also writes a comment. The handlers change the stored records in place, so the
 * next read sees the result.
 */
import { createCrudHandlers, applyFilters } from '../core/crudHandlers'
import { findById, contains } from '../core/records'
import {
  pagedReply,
  refusal,
  acceptSheetImport,
  success,
  type Call,
  type Handler,
  type Routes,
  type Site,
} from '../core/route'
import { nextId, timestamp } from '../core/sampleHelpers'
import { getScheduleAsset, categories, comments, schedules, tasks, vendors, type RecordWithId } from './records'

const BASE_PATH = 'ppm/v1/society/:society'

const scheduleHandlers = createCrudHandlers(schedules, {
  name: 'task',
  jsonFields: ['data'],
  filters: {
    category: 'category',
    frequency: 'frequency',
    asset_id: 'asset_id',
    status: 'status',
    x_start_date: 'start_date',
    // Dates are compared as they are stored, so both sides need the same format. A schedule
    // without a start date fails this test.
    end_date: ({ start_date }, last) => start_date <= last,
    name: ({ name }, text) => contains(name, text),
  },
  // `data` is rebuilt from the two body fields, so a request has to send both to keep them. The
  // asset's fields are derived again so that they follow a changed `asset_id`. `??` keeps an
  // `active` of 0.
  getComputedFields: (row, { body: { vendor, planned_completion_date } }, site) => ({
    data: { vendor, planned_completion_date },
    asset: getScheduleAsset(row.asset_id, site),
    active: row.active ?? 1,
    created_at: row.created_at ?? timestamp(),
  }),
})

/** The tasks, each with the fields of its schedule. Tasks of deleted schedules are left out. */
function findTasks(call: Call, site: Site): RecordWithId[] {
  const rows = tasks(site).flatMap((task): RecordWithId[] => {
    // The comparison is strict, so `task_master_id` has to be a number.
    const schedule = schedules(site).find(({ id }) => id === task.task_master_id)
    if (!schedule) return []
    const { asset, ...fields } = schedule
    // The task is spread after the schedule so that its own id, status and times win. Task 108
    // takes its name from schedule 4 but keeps its own status instead of ESCALATE. The nested
    // asset is replaced by two flat fields.
    return [{ ...fields, asset_name: asset?.name, location: asset?.location, ...task, task_id: task.id }]
  })
  // Both ends of the period are included.
  const isOnOrAfter = ({ date }: RecordWithId, first: string) => date >= first
  const isOnOrBefore = ({ date }: RecordWithId, last: string) => date <= last
  return applyFilters(rows, { Status: 'status', from: isOnOrAfter, to: isOnOrBefore }, call, site)
}

const updateTask: Handler = ({ body: { task_id, ...changes }, user }, site) => {
  // A request without a `task_id` creates a task, which the lines below then fill like an existing
  // one. It has to bring a `task_master_id`, or `findTasks` will leave the task out.
  if (!task_id) tasks(site).push({ id: nextId(tasks(site)), data: null, created_at: timestamp() })
  const task = task_id ? tasks(site).find(({ id }) => id === task_id) : tasks(site).at(-1)
  if (!task) return refusal('There is no such task.')
  // The time comes last so that it replaces any `updated_at` in the request.
  Object.assign(task, changes, { updated_at: timestamp() })
  // Without remarks, the new status becomes the text of the comment.
  const remark = changes.remarks || changes.status
  comments(site).push({
    id: nextId(comments(site)),
    task_id: task.id,
    created_by: user.name,
    updated_at: timestamp(),
    remark,
  })
  return success({ ...task, task_id: task.id }, 'The task has been updated.')
}

/**
 * This returns the stored record, not a copy, so the checklist routes can save by assigning to its
 * fields.
 */
const findTask = (id: unknown, site: Site) => findById(tasks(site), id)

const categoryHandlers = createCrudHandlers(categories, {
  name: 'category',
  // The name arrives as `Name`, but the records keep it as `name`.
  getComputedFields: ({ Name }) => ({ name: Name }),
})
const vendorHandlers = createCrudHandlers(vendors, { name: 'vendor' })

export const taskRoutes: Routes = {
  [`GET ${BASE_PATH}/tasksbycategory`]: scheduleHandlers.list(),
  [`GET ${BASE_PATH}/taskmasters`]: scheduleHandlers.list(),
  [`GET ${BASE_PATH}/filtertaskmasters`]: scheduleHandlers.list(),
  [`POST ${BASE_PATH}/addtask`]: scheduleHandlers.add,
  [`POST ${BASE_PATH}/updatetask`]: scheduleHandlers.update,
  [`POST ${BASE_PATH}/deletetask`]: scheduleHandlers.remove,
  [`POST ${BASE_PATH}/importtask`]: acceptSheetImport(['row_3_missing_name', 'row_7_unknown_asset']),

  'GET ppm/v2/society/:society/tasksbetweendates': (call, site) => success(findTasks(call, site)),
  [`GET ${BASE_PATH}/technicianTask`]: (call, site) => {
    // The filters run before the paging, so `count` covers the filtered tasks while `showing` is
    // the number of rows on this page.
    const { data, metadata } = pagedReply(findTasks(call, site), call)
    const { page_no: pageNo, per_page: perPage, count } = metadata
    return success({ data, metadata: { pageNo, perPage, count, showing: data.length } })
  },
  [`POST ${BASE_PATH}/updatetaskstatus`]: updateTask,
  [`GET ${BASE_PATH}/taskcomments`]: createCrudHandlers(comments, { filters: { task_id: 'task_id' } }).list(),

  // An unknown task or one without saved values still gives a success reply, with `values`
  // undefined.
  [`GET ${BASE_PATH}/getchecklistvalues`]: ({ query }, site) =>
    success({ values: findTask(query.task_id, site)?.values }),
  [`POST ${BASE_PATH}/addtaskchecklist`]: ({ body }, site) => {
    const task = findTask(body.task_id, site)
    if (!task) return refusal('There is no such task.')
    // The form set on the task takes precedence over the schedule's form, because `findTasks`
    // spreads the task last.
    task.form_id = body.form_id
    return success(undefined, 'The checklist has been assigned.')
  },
  [`POST ${BASE_PATH}/addchecklistvalues`]: ({ body }, site) => {
    const task = findTask(body.task_id, site)
    if (!task) return refusal('There is no such task.')
    // The saved values are replaced as a whole, not merged.
    task.values = body.values
    return success(undefined, 'The checklist has been saved.')
  },

  [`GET ${BASE_PATH}/getcategorytypewise`]: categoryHandlers.list(),
  [`POST ${BASE_PATH}/addcategory`]: categoryHandlers.add,
  [`GET ${BASE_PATH}/getvendors`]: vendorHandlers.list(),
  [`POST ${BASE_PATH}/addvendor`]: vendorHandlers.add,
}
