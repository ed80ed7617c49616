import { createCrudHandlers, applyFilters } from '../core/collection'
import { findById, contains } from '../core/records'
import { pagedReply, refusal, sheetImport, success, type Call, type Handler, type Routes, type Site } from '../core/route'
import { nextId, timestamp } from '../core/sample'
import { assetOf, categories, comments, schedules, tasks, vendors, type Row } from './records'

const BASE = 'ppm/v1/society/:society'

const register = createCrudHandlers(schedules, {
  name: 'task',
  jsonFields: ['data'],
  filters: {
    category: 'category',
    frequency: 'frequency',
    asset_id: 'asset_id',
    status: 'status',
    x_start_date: 'start_date',
    end_date: ({ start_date }, last) => start_date <= last,
    name: ({ name }, text) => contains(name, text),
  },
  getComputedFields: (row, { body: { vendor, planned_completion_date } }, site) => ({
    data: { vendor, planned_completion_date },
    asset: assetOf(row.asset_id, site),
    active: row.active ?? 1,
    created_at: row.created_at ?? timestamp(),
  }),
})

/** Each with its schedule's fields. The tasks of a deleted schedule have gone with it. */
function tasksAsked(call: Call, site: Site): Row[] {
  const rows = tasks(site).flatMap((task): Row[] => {
    const schedule = schedules(site).find(({ id }) => id === task.task_master_id)
    if (!schedule) return []
    const { asset, ...fields } = schedule
    return [{ ...fields, asset_name: asset?.name, location: asset?.location, ...task, task_id: task.id }]
  })
  const from = ({ date }: Row, first: string) => date >= first
  const to = ({ date }: Row, last: string) => date <= last
  return applyFilters(rows, { Status: 'status', from, to }, call, site)
}

const updateTask: Handler = ({ body: { task_id, ...changes }, user }, site) => {
  if (!task_id) tasks(site).push({ id: nextId(tasks(site)), data: null, created_at: timestamp() })
  const task = task_id ? tasks(site).find(({ id }) => id === task_id) : tasks(site).at(-1)
  if (!task) return refusal('There is no such task.')
  Object.assign(task, changes, { updated_at: timestamp() })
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

const taskOf = (id: unknown, site: Site) => findById(tasks(site), id)

const categoryRegister = createCrudHandlers(categories, { name: 'category', getComputedFields: ({ Name }) => ({ name: Name }) })
const vendorRegister = createCrudHandlers(vendors, { name: 'vendor' })

export const taskRoutes: Routes = {
  [`GET ${BASE}/tasksbycategory`]: register.list(),
  [`GET ${BASE}/taskmasters`]: register.list(),
  [`GET ${BASE}/filtertaskmasters`]: register.list(),
  [`POST ${BASE}/addtask`]: register.add,
  [`POST ${BASE}/updatetask`]: register.update,
  [`POST ${BASE}/deletetask`]: register.remove,
  [`POST ${BASE}/importtask`]: sheetImport(['row_3_missing_name', 'row_7_unknown_asset']),

  'GET ppm/v2/society/:society/tasksbetweendates': (call, site) => success(tasksAsked(call, site)),
  [`GET ${BASE}/technicianTask`]: (call, site) => {
    const { data, metadata } = pagedReply(tasksAsked(call, site), call)
    const { page_no: pageNo, per_page: perPage, count } = metadata
    return success({ data, metadata: { pageNo, perPage, count, showing: data.length } })
  },
  [`POST ${BASE}/updatetaskstatus`]: updateTask,
  [`GET ${BASE}/taskcomments`]: createCrudHandlers(comments, { filters: { task_id: 'task_id' } }).list(),

  [`GET ${BASE}/getchecklistvalues`]: ({ query }, site) => success({ values: taskOf(query.task_id, site)?.values }),
  [`POST ${BASE}/addtaskchecklist`]: ({ body }, site) => {
    const task = taskOf(body.task_id, site)
    if (!task) return refusal('There is no such task.')
    task.form_id = body.form_id
    return success(undefined, 'The checklist has been assigned.')
  },
  [`POST ${BASE}/addchecklistvalues`]: ({ body }, site) => {
    const task = taskOf(body.task_id, site)
    if (!task) return refusal('There is no such task.')
    task.values = body.values
    return success(undefined, 'The checklist has been saved.')
  },

  [`GET ${BASE}/getcategorytypewise`]: categoryRegister.list(),
  [`POST ${BASE}/addcategory`]: categoryRegister.add,
  [`GET ${BASE}/getvendors`]: vendorRegister.list(),
  [`POST ${BASE}/addvendor`]: vendorRegister.add,
}
