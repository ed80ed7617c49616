// The views of the payment console. To add one, add an entry here and an action in actions.ts that opens it.
import type { Component } from 'vue'
import { LANG } from '@/common/language/texts'
import { createLazyView } from '@/common/ui/lazyView'

export type ViewName =
  | 'read'
  | 'create'
  | 'cheque'
  | 'parking'
  | 'gateways'
  | 'portals'
  | 'single-charge'
  | 'note-report'
  | 'note-accounts'
  | 'remarks'

const ParkedPayments = createLazyView(() => import('./parked/ParkedPayments.vue'))
const Transactions = createLazyView(() => import('./online/Transactions.vue'))

/** Each component gets the prop `screen`. "read" has no component here, because its code is loaded with the page. */
export const SCREEN_VIEWS: Record<ViewName, { label: string; view?: Component }> = {
  read: { label: LANG.SEARCH_PAYMENT },
  create: { label: LANG.ADD_NEW_PAYMENT, view: createLazyView(() => import('./NewPayment.vue')) },
  cheque: { label: LANG.PARKED_PAYMENTS, view: ParkedPayments },
  parking: { label: LANG.PARKED_NOTES, view: ParkedPayments },
  gateways: { label: LANG.PAYMENT_GATEWAYS_TRANSACTIONS, view: Transactions },
  portals: { label: LANG.ONLINE_PAYMENTS_PORTALS_TRANSACTIONS, view: Transactions },
  'single-charge': {
    label: LANG.CALCULATION_SINGLE_CHARGE,
    view: createLazyView(() => import('./entry/single-charge/SingleCharge.vue')),
  },
  'note-report': {
    label: LANG.DEBIT_CREDIT_REPORT,
    view: createLazyView(() => import('./entry/notes/NoteReport.vue')),
  },
  'note-accounts': {
    label: LANG.DEBIT_CREDIT_ACCOUNTS,
    view: createLazyView(() => import('./entry/notes/NoteAccounts.vue')),
  },
  remarks: { label: LANG.CUSTOM_PAYMENT_REMARKS, view: createLazyView(() => import('./extras/PaymentRemarks.vue')) },
}

export const VIEW_HEADINGS = Object.fromEntries(
  Object.entries(SCREEN_VIEWS).map(([name, { label }]) => [name, label]),
) as Record<ViewName, string>
