import { inject, watch, type InjectionKey } from 'vue'
import type { AdminDashboardController } from '../AdminDashboardController'

export const HOME: InjectionKey<AdminDashboardController> = Symbol()

/** The home around a tool. */
export const useHome = () => inject(HOME)!

/** For a tool whose figures a quick payment changes. */
export function followPayments(reload: () => unknown): void {
  const home = useHome()
  watch(() => home.quickPaymentCount, reload)
}
