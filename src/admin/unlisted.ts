// Screens that no menu or link leads to. Each lies at #/unlisted/<name>, and this table loads only there:
//   'pass-search': { title: LANG.VISITOR_PASS, view: () => import('./passes/PassSearch.vue') },
import { unlistedScreen, type Unlisted } from '@/common/ui/unlistedScreen'
import { useShell } from './shell/useScreen'

export const UNLISTED: Record<string, Unlisted & { title: string }> = {
  // Visitors

  // Events and groups

  // Billing set-up

  // Bills

  // Payments

  // Accounting

  // Marketplace

  // A resident's home

  // Tasks
}

export default unlistedScreen(UNLISTED, ({ title }) => useShell().navigation.changeModIcon(title))
