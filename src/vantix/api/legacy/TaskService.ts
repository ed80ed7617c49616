import { toFormData } from '@/common/http/toFormData'
import type { ApiReply } from '@/common/http/reply'
import { request } from '@/common/http/request'
import type { Paging, Period } from '@/vantix/records/node'
import { get, createMaintenanceService, post, defineRequest } from '../createService'

type TaskRef = { task_id: number }
type Search = Paging & { key?: string }

/** The service expects the text "null" if there is no search key. */
const fillMissingKey = (search: Search) => ({ ...search, key: search.key || 'null' })

export const TaskService = createMaintenanceService({
  getAllTaskBetweenDates: get<unknown[], Period>('v2/society/{site}/tasksbetweendates?get_all=1'),
  getTaskByStatus: get<unknown[], Search & { Status: string }>('v1/society/{site}/technicianTask', fillMissingKey),
  getTaskBetweenDate: get<unknown[], Search & Period>('v1/society/{site}/technicianTask'),
  getAllCategories: get<unknown[], Paging>('v1/society/{site}/categories'),
  getTaskCommentById: get<unknown[], TaskRef>('v1/society/{site}/taskcomments'),
  getAllMasters: get<unknown[]>('v1/society/{site}/taskmasters?get_all=1'),
  filterTaskMasters: get<unknown[], Paging>('v1/society/{site}/filtertaskmasters'),
  deleteTask: post<unknown, { id: number }>('v1/society/{site}/deletetask'),
  /** If the service refuses the spreadsheet, the `data` of the reply contains the errors. */
  importTask: defineRequest<{ file: File }, Promise<ApiReply>>('v1/society/{site}/importtask', [], (address, parts) =>
    request('POST', address, { body: toFormData(parts) }),
  ),
  addTask: post<unknown, object>('v1/society/{site}/addtask'),
  updatePpmSchedule: post<unknown, object>('v1/society/{site}/updatetask'),
  updateTask: post<unknown, object>('v1/society/{site}/updatetaskstatus'),
  addupdatechecklistvalue: post<unknown, object>('v1/society/{site}/addchecklistvalues'),
  getchecklistValue: get<{ values?: string }, TaskRef>('v1/society/{site}/getchecklistvalues'),
})
