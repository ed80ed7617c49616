// What the console is made of. A new view is one entry of `SCREEN_VIEWS`.
import { BookText, Calculator, IndianRupee, ScrollText, type IconNode } from 'lucide'
import { defineAsyncComponent as lazy, type Component } from 'vue'
import { LANG } from '@/common/language/texts'

export interface Section {
  label: string
  view: Component
  /** With an icon, the first view leads to it. */
  icon?: IconNode
}

export type ViewName = 'read' | 'create' | 'single-charge' | 'note-report' | 'note-accounts'

/** Each is given the `screen`. The first is where the console opens. */
export const SCREEN_VIEWS: Record<ViewName, Section> = {
  read: { label: LANG.PAYMENTS, view: lazy(() => import('./PaymentStart.vue')) },
  create: { label: LANG.ADD_NEW_PAYMENT, icon: IndianRupee, view: lazy(() => import('./NewPayment.vue')) },
  'single-charge': {
    label: LANG.CALCULATION_SINGLE_CHARGE,
    icon: Calculator,
    view: lazy(() => import('./entry/single-charge/SingleCharge.vue')),
  },
  'note-report': {
    label: LANG.DEBIT_CREDIT_REPORT,
    icon: ScrollText,
    view: lazy(() => import('./entry/notes/NoteReport.vue')),
  },
  'note-accounts': {
    label: LANG.DEBIT_CREDIT_ACCOUNTS,
    icon: BookText,
    view: lazy(() => import('./entry/notes/NoteAccounts.vue')),
  },
}

export const HEADINGS = Object.fromEntries(
  Object.entries(SCREEN_VIEWS).map(([name, { label }]) => [name, label]),
) as Record<ViewName, string>
