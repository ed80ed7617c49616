// Screens that no menu or link opens. Their address is #/unlisted/<name>. This file is loaded only for such an address.
import { defineComponent, h } from 'vue'
import { useRoute } from 'vue-router'
import { LANG } from '@/common/language/texts'
import EmptyState from '@/common/ui/EmptyState.vue'
import { createUnlistedScreen, type UnlistedEntry } from '@/common/ui/unlistedScreen'
import { isResidentRole } from './menu'
import { useShell } from './shell/useScreen'

export const UNLISTED_SCREENS: Record<string, UnlistedEntry & { title: string }> = {
  // Visitors
  'pass-search': { title: LANG.VISITOR_PASS, view: () => import('./security/visitors/passes/SearchPass.vue') },

  // Events and groups
  events: { title: LANG.EVENT, view: () => import('./communication/events/AdminEvent.vue') },
  'my-events': { title: LANG.EVENT, view: () => import('./communication/events/MyEvents.vue') },
  groups: { title: LANG.GROUP_LIST, view: () => import('./communication/groups/Group.vue') },

  // Billing set-up
  'billing-items': { title: LANG.CONFIGURATION, view: () => import('./billing/items/BillingItems.vue') },

  // Bills
  'monthly-bills': { title: LANG.BILL_REPORT, view: () => import('./billing/reports/monthly/BillReport.vue') },

  // Payments
  'payment-summary': { title: LANG.PAYMENT_SUMMARY, view: () => import('./payments/summary/PaymentSummary.vue') },
  'payments-pivot': { title: LANG.PAYMENT_REPORT, view: () => import('./dashboards/payments-pivot/PaymentsPivot.vue') },

  // Accounting
  'bank-accounts': { title: LANG.BANK_ACCOUNTS, view: () => import('./accounting/bank-accounts/BankAccounts.vue') },
  expenses: { title: LANG.VIEW_EXPENSE, view: () => import('./accounting/expenses/Expenses.vue') },
  adjustments: { title: LANG.BILL_ADJUSTMENT, view: () => import('./accounting/adjustments/AdminAdjustments.vue') },
  'my-adjustments': { title: LANG.BILL_ADJUSTMENT, view: () => import('./accounting/adjustments/MyAdjustments.vue') },
  'house-statement': { title: LANG.HOUSE_STATEMENT, view: () => import('./accounting/statements/HouseStatement.vue') },

  // Marketplace
  marketplace: { title: LANG.MARKETPLACE, view: () => import('./facilities/marketplace/Marketplace.vue') },

  // A resident's home
  'resident-home': { title: LANG.RESIDENT_DASHBOARD, view: () => import('./resident/dashboard/UserDashboard.vue') },
}

export const NAMES_FOR_RESIDENTS = ['events', 'my-events', 'my-adjustments', 'resident-home']

const Screens = createUnlistedScreen(UNLISTED_SCREENS, ({ title }) => useShell().navigation.changeModIcon(title))

export default defineComponent(() => {
  const isForbidden =
    isResidentRole(useShell().session.loggedinUser) && !NAMES_FOR_RESIDENTS.includes(String(useRoute().params.name))
  return () => (isForbidden ? h(EmptyState, { text: LANG.NOT_AUTHORIZED_URL }) : h(Screens))
})
