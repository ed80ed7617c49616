import { inject, watch, type InjectionKey } from 'vue'
import type { TabView } from '../tabs'
import type { DashboardController } from './DashboardController'

export const DASHBOARD_CONTROLLER: InjectionKey<DashboardController> = Symbol()

interface TabHooks {
  /** Called each time the person chooses the tab. Also called at the start if the tab is already selected. */
  onChosen?: () => unknown
  onLeft?: () => unknown
}

export function useDashboard(view: TabView, { onChosen, onLeft }: TabHooks = {}): DashboardController {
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
