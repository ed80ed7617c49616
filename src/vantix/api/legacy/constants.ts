export const TASK_STATUS = {
  OPEN: 'OPEN',
  ASSIGNED: 'ASSIGNED',
  INPROGERSS: 'INPROGRESS',
  HOLD: 'HOLD',
  PENDING: 'PENDING',
  RESOLVED: 'RESOLVED',
  CLOSED: 'CLOSED',
  DONE: 'DONE',
} as const

/** The names of the views of the task screens. */
export const PPM = {
  LIST: 'ppm-list',
  ADD: 'ppm-add',
  UPDATE: 'ppm-update',
  EXCEL: 'ppm-excel',
  CALENDAR: 'ppm-calendar',
  IMPORT: 'ppm-import',
  EXPORT: 'ppm-export',
  DETAIL: 'ppm-detail',
  TASK_LIST: 'ppm-task-list',
  BREAKDOWN: 'add-breakdown',
  PENDING: 'pending',
} as const

export const CUSTOM_FIELD = {
  society_id: '',
  form_type: '',
  form_name: '',
  name: '',
  type: '',
  col_name: '',
  rule: '',
  default_value: '',
  order: 0,
  option: '',
} as const
