// The views of the bills page. To add a view, extend `ViewName` and `BILL_VIEWS`, and add an action in actions.ts.
import type { Component } from 'vue'
import { LANG } from '@/common/language/texts'
import { createLazyView } from '@/common/ui/lazyView'

/**
 * `BILL_VIEWS` is a `Record` over these names, so a name that is added here without an entry there
 * doesn't compile. The menus in actions.ts take their names from this type too. `read`, `bill`,
 * `items` and `create` have no menu entry there, so they are reached in other ways.
 */
export type ViewName =
  | 'read'
  | 'bill'
  | 'items'
  | 'create'
  | 'print'
  | 'sent'
  | 'transfer'
  | 'history'
  | 'manual'
  | 'mini'
  | 'irn'
  | 'messages'
  | 'account'
  | 'dues'
  | 'reminders'

/**
 * `bill` and `items` share this one constant. Vue tells components apart by their identity, so
 * both views count as the same component, which two separate `createLazyView` calls wouldn't
 * ensure. The import stands inside a function, so loading this file doesn't request the component.
 */
const ShownBills = createLazyView(() => import('./display/ShownBills.vue'))

/** Each component gets the prop `screen`. For the view without a component, `AdminBill` shows `BillList`. */
export const BILL_VIEWS: Record<ViewName, { label: string; component?: Component }> = {
  read: { label: LANG.SEARCH_BILL },
  bill: { label: LANG.INVOICE, component: ShownBills },
  items: { label: LANG.SHOWN_BILLS_HEADING, component: ShownBills },
  create: { label: LANG.GENERATE_BILLS, component: createLazyView(() => import('./run/BillRun.vue')) },
  print: { label: LANG.PRINT_BILLS, component: createLazyView(() => import('./display/PrintForm.vue')) },
  sent: { label: LANG.SEND_SMS_OR_EMAIL, component: createLazyView(() => import('./sending/SendForm.vue')) },
  transfer: { label: LANG.TRANSFER_UNIT, component: createLazyView(() => import('./transfer/TransferForm.vue')) },
  history: {
    label: LANG.BILL_TRANSFER_HISTORY,
    component: createLazyView(() => import('./transfer/TransferHistory.vue')),
  },
  manual: { label: LANG.GENERATE_MANUAL_BILL, component: createLazyView(() => import('./manual/ManualBillForm.vue')) },
  mini: { label: LANG.MINI_BILL, component: createLazyView(() => import('./mini/MiniBillForm.vue')) },
  irn: { label: LANG.GENERATE_IRN, component: createLazyView(() => import('./irn/IrnForm.vue')) },
  messages: { label: LANG.SEND_BILL_MESSAGE, component: createLazyView(() => import('./dues/BillMessageForm.vue')) },
  account: { label: LANG.UNIT_ACCOUNT, component: createLazyView(() => import('./account/UnitAccount.vue')) },
  dues: { label: LANG.PAYMENT_DUES, component: createLazyView(() => import('./dues/Dues.vue')) },
  reminders: {
    label: LANG.AUTO_DUE_REMINDER,
    component: createLazyView(() => import('./reminders/AutoReminders.vue')),
  },
}
