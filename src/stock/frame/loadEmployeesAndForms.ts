import { createMap } from '@/common/format/lookupMaps'
import { getAllForms } from '@/vantix/frame/loadSite'
import { site } from '@/vantix/frame/siteCaches'
import { employees } from '../lookups/lists'

/** Loads the employees and form definitions that the input fields need. The first screen does not wait for them. */
export async function loadEmployeesAndForms(): Promise<void> {
  await Promise.all([employees.loadIfNeeded(), getAllForms()])
  // Records that are already in `site.employees` are kept, because they contain more details.
  site.employees = { ...createMap(employees.rows, 'user_id'), ...site.employees }
  site.loaded = true
}
