import { inject, watch, type InjectionKey } from 'vue'
import type { TabView } from '../tabs'
import type { DashboardController } from './DashboardController'

export const DASHBOARD_CONTROLLER: InjectionKey<DashboardController> = Symbol()

interface TabHooks {
  /** At each tap on the tab's cell, and at once when the tab is in front as its code arrives. */
  onChosen?: () => unknown
  onLeft?: () => unknown
}

/** For a tab's view: tells it when it is chosen and left, and answers the main screen. */
export function useTabView(view: TabView, { onChosen, onLeft }: TabHooks = {}): DashboardController {
  const dashboard = inject(DASHBOARD_CONTROLLER)!
  watch(
    () => dashboard.tabChoiceCount,
    () => dashboard.view === view && onChosen?.(),
    { immediate: true },
  )
  watch(
    () => dashboard.view,
    (_, previousView) => previousView === view && onLeft?.(),
  )
  return dashboard
}
