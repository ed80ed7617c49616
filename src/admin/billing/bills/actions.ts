// What can be done on the bills page. A new action is a line in one of these tables.
import { LANG } from '@/common/language/texts'
import type { Bill } from '@/admin/books/bill'
import { getScreenTitle, type Path } from '@/admin/routes'
import type { AdminBillController } from './AdminBillController'
import { checkManualBill, isMiniBill, isProvisional, manualPlans, needsIrn } from './billRecord'
import { BILL_VIEWS, type ViewName } from './sections'

interface Action {
  label: string
  shown: unknown
  run: () => unknown
}

const offered = (actions: Action[]) => actions.filter(({ shown }) => shown)

/** The controllers that load with their action. */
const later = (screen: AdminBillController) => ({
  irn: async () => screen.part((await import('./irn/IrnController')).IrnController),
  edit: async () => screen.part((await import('./manual/EditManualBillController')).EditManualBillController),
  mini: async () => screen.part((await import('./mini/MiniBillController')).MiniBillController),
  messages: async () => screen.part((await import('./dues/BillMessagesController')).BillMessagesController),
  debit: async () => screen.part((await import('./account/AutoDebitController')).AutoDebitController),
})

/** The menu above the list. */
export function pageActions(screen: AdminBillController): Action[] {
  const { may, page, list, pdfs, changes } = screen
  const { navigation } = screen.shell
  const { debit } = later(screen)
  const view = (name: ViewName, shown: boolean) => ({
    label: BILL_VIEWS[name].label,
    shown,
    run: () => page.show(name),
  })
  const link = (path: Path, shown: boolean) => ({
    label: getScreenTitle(path),
    shown,
    run: () => navigation.changeMod(path.slice(1)),
  })
  return offered([
    view('print', true),
    view('dues', true),
    view('manual', may.create && manualPlans().length > 0),
    view('mini', may.create),
    view('irn', may.update),
    view('sent', may.update),
    view('messages', may.update),
    view('account', true),
    view('reminders', true),
    { label: LANG.TRIGGER_AUTO_BILL_DEBIT, shown: may.update, run: async () => (await debit()).askForMonth() },
    { label: LANG.EXPORT_SUMMARY, shown: true, run: list.exportBillSummaryAll },
    { label: LANG.GENERATE_PDFS_OF_MONTH, shown: may.update, run: pdfs.getPDFByBillingMonth },
    { label: LANG.REMAKE_BILL, shown: may.update, run: changes.askToRemake },
    { label: LANG.UNDO_REMAKE_BILL, shown: may.update, run: changes.askToRevert },
    { label: LANG.CHANGE_BILL_DATES, shown: may.update, run: changes.askForDates },
    view('transfer', may.update),
    view('history', true),
    link('/report', may.read || screen.hasPermission('BLRPT', 'R')),
    link('/upload-pdf', may.create),
    link('/delete-bill', may.delete),
  ])
}

/** The menu of one bill. */
export function rowActions(screen: AdminBillController, bill: Bill): Action[] {
  const { may, sending, pdfs, changes, deletion } = screen
  const pdfLabel = bill.url ? LANG.REGENERATE_PDF : LANG.GENERATE_PDF
  const mayApprove = may.update && isProvisional(bill)
  const isManual = checkManualBill(bill.bill_type)
  const { irn, edit, mini, messages } = later(screen)
  const always = [
    { label: LANG.VIEW, shown: true, run: () => screen.showBill(bill) },
    { label: LANG.UNIT_ACCOUNT, shown: true, run: () => screen.showFor('account', bill) },
  ]
  if (isMiniBill(bill))
    return offered([
      ...always,
      { label: LANG.DELETE, shown: may.delete, run: async () => (await mini()).delConfMB(bill) },
    ])
  return offered([
    ...always,
    { label: LANG.EDIT, shown: may.update && isManual, run: async () => (await edit()).getBillById(bill.id) },
    { label: LANG.CLONE, shown: may.create && isManual, run: () => screen.showFor('manual', bill) },
    { label: LANG.GENERATE_IRN, shown: may.update && needsIrn(bill), run: async () => (await irn()).generateIRN(bill) },
    { label: LANG.SEND_SMS, shown: may.update, run: () => sending.sendSMS(bill) },
    { label: LANG.SEND_EMAIL, shown: may.update, run: () => sending.sendEmail(bill) },
    { label: LANG.SEND_BILL_TO_RESIDENT, shown: may.update, run: () => sending.sendBill(bill) },
    {
      label: LANG.SEND_BILL_MESSAGE,
      shown: may.update,
      run: async () => (await messages()).sendBillsMessageUser(bill),
    },
    { label: pdfLabel, shown: may.update, run: () => pdfs.regeneratePdf(bill) },
    { label: LANG.PROVISIONAL_TO_ACTUAL, shown: mayApprove, run: () => changes.provisionalToActualBill(bill.id) },
    { label: LANG.DELETE, shown: may.delete, run: () => deletion.openConfirm(bill) },
  ])
}

/** The buttons for the ticked bills. The services get them in the order of their ids. */
export function bulkActions({ may, pdfs, changes, deletion }: AdminBillController, ticked: readonly Bill[]): Action[] {
  const bills = ticked.toSorted((one, other) => one.id - other.id)
  return offered([
    { label: LANG.OPEN_PDFS, shown: true, run: () => pdfs.openPdfReader(bills) },
    { label: LANG.DOWNLOAD_PDFS, shown: true, run: () => pdfs.downloadPdf(bills) },
    { label: LANG.UPDATE_CUSTOMER_DATA, shown: may.update, run: () => changes.confirmUpdateBillUserData(bills) },
    { label: LANG.DELETE, shown: may.delete, run: () => deletion.openDeleteBillsConfirm(bills) },
  ])
}
