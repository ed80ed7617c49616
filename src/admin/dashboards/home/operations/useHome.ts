import { inject, watch, type InjectionKey } from 'vue'
import type { AdminDashboardController } from '../AdminDashboardController'

export const HOME_KEY: InjectionKey<AdminDashboardController> = Symbol()

/** Returns the home screen's controller. Only the tools in its operations panel can call this. */
export const useHome = () => inject(HOME_KEY)!

/** Calls `reload` after each quick payment. Use this in tools that show amounts which depend on payments. */
export function reloadOnQuickPayment(reload: () => unknown): void {
  const home = useHome()
  watch(() => home.quickPaymentCount, reload)
}
