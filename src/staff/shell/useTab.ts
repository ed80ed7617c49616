import { inject, watch, type InjectionKey } from 'vue'
import type { View } from '../tabs'
import type { DashboardController } from './DashboardController'

export const DASHBOARD: InjectionKey<DashboardController> = Symbol()

interface TabHooks {
  /** At each tap on the tab's cell, and at once when the tab is in front as its code arrives. */
  chosen?: () => unknown
  left?: () => unknown
}

/** For a tab's view: tells it when it is chosen and left, and answers the main screen. */
export function useTabView(view: View, { chosen, left }: TabHooks = {}): DashboardController {
  const dashboard = inject(DASHBOARD)!
  watch(
    () => dashboard.choices,
    () => dashboard.view === view && chosen?.(),
    { immediate: true },
  )
  watch(
    () => dashboard.view,
    (_, former) => former === view && left?.(),
  )
  return dashboard
}
