import type { Paging, Period } from '@/vantix/records/node'
import { get, maintenanceService, post } from '../maintenanceService'

type OfTask = { task_id: number }
type Search = Paging & { key?: string }

/** The service expects the text "null" where there is no key. */
const withKey = (search: Search) => ({ ...search, key: search.key || 'null' })

export const TaskService = maintenanceService({
  getAllTaskBetweenDates: get<unknown[], Period>('v2/society/{site}/tasksbetweendates?get_all=1'),
  getTaskByStatus: get<unknown[], Search & { Status: string }>('v1/society/{site}/technicianTask', withKey),
  getTaskBetweenDate: get<unknown[], Search & Period>('v1/society/{site}/technicianTask'),
  getAllCategories: get<unknown[], Paging>('v1/society/{site}/categories'),
  getTaskCommentById: get<unknown[], OfTask>('v1/society/{site}/taskcomments'),
  addTask: post<unknown, object>('v1/society/{site}/addtask'),
  updatePpmSchedule: post<unknown, object>('v1/society/{site}/updatetask'),
  updateTask: post<unknown, object>('v1/society/{site}/updatetaskstatus'),
  addupdatechecklistvalue: post<unknown, object>('v1/society/{site}/addchecklistvalues'),
  getchecklistValue: get<unknown[], OfTask>('v1/society/{site}/getchecklistvalues'),
})
