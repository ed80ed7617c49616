// The views of the bills page. A new one is a line here, and a line in actions.ts that leads to it.
import type { Component } from 'vue'
import { LANG } from '@/common/language/texts'
import { later } from '@/common/ui/later'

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

const ShownBills = later(() => import('./display/ShownBills.vue'))

/** Each is given the `screen`. The first is where it opens, and comes with the page. */
export const BILL_VIEWS: Record<ViewName, { label: string; view?: Component }> = {
  read: { label: LANG.SEARCH_BILL },
  bill: { label: LANG.INVOICE, view: ShownBills },
  items: { label: LANG.SHOWN_BILLS_HEADING, view: ShownBills },
  create: { label: LANG.GENERATE_BILLS, view: later(() => import('./run/BillRun.vue')) },
  print: { label: LANG.PRINT_BILLS, view: later(() => import('./display/PrintForm.vue')) },
  sent: { label: LANG.SEND_SMS_OR_EMAIL, view: later(() => import('./sending/SendForm.vue')) },
  transfer: { label: LANG.TRANSFER_UNIT, view: later(() => import('./transfer/TransferForm.vue')) },
  history: { label: LANG.BILL_TRANSFER_HISTORY, view: later(() => import('./transfer/TransferHistory.vue')) },
  manual: { label: LANG.GENERATE_MANUAL_BILL, view: later(() => import('./manual/ManualBillForm.vue')) },
  mini: { label: LANG.MINI_BILL, view: later(() => import('./mini/MiniBillForm.vue')) },
  irn: { label: LANG.GENERATE_IRN, view: later(() => import('./irn/IrnForm.vue')) },
  messages: { label: LANG.SEND_BILL_MESSAGE, view: later(() => import('./dues/BillMessageForm.vue')) },
  account: { label: LANG.UNIT_ACCOUNT, view: later(() => import('./account/UnitAccount.vue')) },
  dues: { label: LANG.PAYMENT_DUES, view: later(() => import('./dues/Dues.vue')) },
  reminders: { label: LANG.AUTO_DUE_REMINDER, view: later(() => import('./reminders/AutoReminders.vue')) },
}
