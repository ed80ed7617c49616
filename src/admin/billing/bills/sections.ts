// The views of the bills page. A new one is a line here, and a line in actions.ts that leads to it.
import type { Component } from 'vue'
import { LANG } from '@/common/language/texts'
import { loadViewLater } from '@/common/ui/later'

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

const ShownBills = loadViewLater(() => import('./display/ShownBills.vue'))

/** Each is given the `screen`. The first is where it opens, and comes with the page. */
export const BILL_VIEWS: Record<ViewName, { label: string; view?: Component }> = {
  read: { label: LANG.SEARCH_BILL },
  bill: { label: LANG.INVOICE, view: ShownBills },
  items: { label: LANG.SHOWN_BILLS_HEADING, view: ShownBills },
  create: { label: LANG.GENERATE_BILLS, view: loadViewLater(() => import('./run/BillRun.vue')) },
  print: { label: LANG.PRINT_BILLS, view: loadViewLater(() => import('./display/PrintForm.vue')) },
  sent: { label: LANG.SEND_SMS_OR_EMAIL, view: loadViewLater(() => import('./sending/SendForm.vue')) },
  transfer: { label: LANG.TRANSFER_UNIT, view: loadViewLater(() => import('./transfer/TransferForm.vue')) },
  history: { label: LANG.BILL_TRANSFER_HISTORY, view: loadViewLater(() => import('./transfer/TransferHistory.vue')) },
  manual: { label: LANG.GENERATE_MANUAL_BILL, view: loadViewLater(() => import('./manual/ManualBillForm.vue')) },
  mini: { label: LANG.MINI_BILL, view: loadViewLater(() => import('./mini/MiniBillForm.vue')) },
  irn: { label: LANG.GENERATE_IRN, view: loadViewLater(() => import('./irn/IrnForm.vue')) },
  messages: { label: LANG.SEND_BILL_MESSAGE, view: loadViewLater(() => import('./dues/BillMessageForm.vue')) },
  account: { label: LANG.UNIT_ACCOUNT, view: loadViewLater(() => import('./account/UnitAccount.vue')) },
  dues: { label: LANG.PAYMENT_DUES, view: loadViewLater(() => import('./dues/Dues.vue')) },
  reminders: { label: LANG.AUTO_DUE_REMINDER, view: loadViewLater(() => import('./reminders/AutoReminders.vue')) },
}
