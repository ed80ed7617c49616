import { createMap } from '@/common/format/lookupMaps'
import { getAllForms } from '@/vantix/frame/loadSite'
import { site } from '@/vantix/frame/siteCaches'
import { employees } from '../lookups/lists'

/** Fills what the maintenance module's forms and fields read. No first screen waits for it. */
export async function loadShared(): Promise<void> {
  await Promise.all([employees.loadIfNeeded(), getAllForms()])
  // The form of a new employee may have read more of them by now.
  site.employees = { ...createMap(employees.rows, 'user_id'), ...site.employees }
  site.loaded = true
}
