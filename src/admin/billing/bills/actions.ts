// The menus and buttons of the bills page. To add an action, add a line to one of the lists below.
import { LANG } from '@/common/language/texts'
import type { Bill } from '@/admin/books/bill'
import { getScreenTitle, type Path } from '@/admin/routes'
import type { AdminBillController } from './AdminBillController'
import { checkManualBill, isMiniBill, isProvisional, getManualPlans, needsIrn } from './billRecord'
import { BILL_VIEWS, type ViewName } from './billViews'

/**
 * `isAvailable` is `unknown` because only its truthiness counts in `getAvailableActions`. `run`
 * may return a promise or nothing.
 */
interface Action {
  label: string
  isAvailable: unknown
  run: () => unknown
}

/**
 * An action that isn't available is left out of the menu, not shown as disabled. The others keep
 * their order, so the order of the lists below is the order on the screen.
 */
const getAvailableActions = (actions: Action[]) => actions.filter(({ isAvailable }) => isAvailable)

/**
 * Each loader imports its controller's module when it is called and then gets the instance from
 * the screen. Building a menu therefore starts none of these imports; only running the action
 * does. Keep the imports inside the functions, because a static import at the top of the file
 * would load the modules together with the menus.
 */
const createControllerLoaders = (screen: AdminBillController) => ({
  loadIrnController: async () => screen.getOrCreateController((await import('./irn/IrnController')).IrnController),
  loadEditController: async () =>
    screen.getOrCreateController((await import('./manual/EditManualBillController')).EditManualBillController),
  loadMiniBillController: async () =>
    screen.getOrCreateController((await import('./mini/MiniBillController')).MiniBillController),
  loadMessagesController: async () =>
    screen.getOrCreateController((await import('./dues/BillMessagesController')).BillMessagesController),
  loadAutoDebitController: async () =>
    screen.getOrCreateController((await import('./account/AutoDebitController')).AutoDebitController),
})

/** The menu above the list. */
export function getPageActions(screen: AdminBillController): Action[] {
  const { rights, page, billList, pdfsController, changesController } = screen
  const { navigation } = screen.shell
  const { loadAutoDebitController } = createControllerLoaders(screen)
  // The label comes from `BILL_VIEWS`, so a view has the same name in the menu and in its own
  // definition.
  const createViewAction = (name: ViewName, isAvailable: boolean) => ({
    label: BILL_VIEWS[name].label,
    isAvailable,
    run: () => page.show(name),
  })
  const createLinkAction = (path: Path, isAvailable: boolean) => ({
    label: getScreenTitle(path),
    isAvailable,
    // `slice(1)` removes the leading slash, so '/report' is passed on as 'report'.
    run: () => navigation.changeMod(path.slice(1)),
  })
  // Some entries pass a controller method itself as `run`, for example
  // `changesController.openRemakeDialog`. Such a method uses `this` but isn't called on its
  // controller here, so it must already be bound to it. The manual view needs two things: the
  // right to create bills and at least one usable manual plan.
  return getAvailableActions([
    createViewAction('print', true),
    createViewAction('dues', true),
    createViewAction('manual', rights.create && getManualPlans().length > 0),
    createViewAction('mini', rights.create),
    createViewAction('irn', rights.update),
    createViewAction('sent', rights.update),
    createViewAction('messages', rights.update),
    createViewAction('account', true),
    createViewAction('reminders', true),
    {
      label: LANG.TRIGGER_AUTO_BILL_DEBIT,
      isAvailable: rights.update,
      run: async () => (await loadAutoDebitController()).openAutoDebitDialog(),
    },
    { label: LANG.EXPORT_SUMMARY, isAvailable: true, run: billList.exportBillSummaryAll },
    { label: LANG.GENERATE_PDFS_OF_MONTH, isAvailable: rights.update, run: pdfsController.getPDFByBillingMonth },
    { label: LANG.REMAKE_BILL, isAvailable: rights.update, run: changesController.openRemakeDialog },
    { label: LANG.UNDO_REMAKE_BILL, isAvailable: rights.update, run: changesController.openUndoRemakeDialog },
    { label: LANG.CHANGE_BILL_DATES, isAvailable: rights.update, run: changesController.openBillDatesDialog },
    createViewAction('transfer', rights.update),
    createViewAction('history', true),
    createLinkAction('/report', rights.read || screen.hasPermission('BLRPT', 'R')),
    createLinkAction('/upload-pdf', rights.create),
    createLinkAction('/delete-bill', rights.delete),
  ])
}

/**
 * The kind of bill is decided first. A mini bill gets a short list with viewing, the unit's
 * account and deletion, while other bills get the long list, where the rights and the state of the
 * bill select the entries.
 */
export function getBillActions(screen: AdminBillController, bill: Bill): Action[] {
  const { rights, sendingController, pdfsController, changesController, deletionController } = screen
  // Only the label depends on whether the bill has a `url`. Both labels run the same
  // `regeneratePdf`.
  const pdfLabel = bill.url ? LANG.REGENERATE_PDF : LANG.GENERATE_PDF
  const canApprove = rights.update && isProvisional(bill)
  // Editing and cloning both need a manual plan but different rights: editing changes this bill
  // and needs `update`, cloning opens the form for manual bills and needs `create`.
  const isManual = checkManualBill(bill.bill_type)
  const { loadIrnController, loadEditController, loadMiniBillController, loadMessagesController } =
    createControllerLoaders(screen)
  const commonActions = [
    { label: LANG.VIEW, isAvailable: true, run: () => screen.showBill(bill) },
    { label: LANG.UNIT_ACCOUNT, isAvailable: true, run: () => screen.showViewForBill('account', bill) },
  ]
  // This must come before the general list, because a mini bill is deleted through
  // `MiniBillController` and not through `deletionController`, which the general list uses.
  if (isMiniBill(bill))
    return getAvailableActions([
      ...commonActions,
      {
        label: LANG.DELETE,
        isAvailable: rights.delete,
        run: async () => (await loadMiniBillController()).delConfMB(bill),
      },
    ])
  return getAvailableActions([
    ...commonActions,
    {
      label: LANG.EDIT,
      isAvailable: rights.update && isManual,
      run: async () => (await loadEditController()).getBillById(bill.id),
    },
    { label: LANG.CLONE, isAvailable: rights.create && isManual, run: () => screen.showViewForBill('manual', bill) },
    {
      label: LANG.GENERATE_IRN,
      isAvailable: rights.update && needsIrn(bill),
      run: async () => (await loadIrnController()).generateIRN(bill),
    },
    { label: LANG.SEND_SMS, isAvailable: rights.update, run: () => sendingController.sendSMS(bill) },
    { label: LANG.SEND_EMAIL, isAvailable: rights.update, run: () => sendingController.sendEmail(bill) },
    { label: LANG.SEND_BILL_TO_RESIDENT, isAvailable: rights.update, run: () => sendingController.sendBill(bill) },
    {
      label: LANG.SEND_BILL_MESSAGE,
      isAvailable: rights.update,
      run: async () => (await loadMessagesController()).sendBillsMessageUser(bill),
    },
    { label: pdfLabel, isAvailable: rights.update, run: () => pdfsController.regeneratePdf(bill) },
    {
      label: LANG.PROVISIONAL_TO_ACTUAL,
      isAvailable: canApprove,
      run: () => changesController.provisionalToActualBill(bill.id),
    },
    { label: LANG.DELETE, isAvailable: rights.delete, run: () => deletionController.openConfirm(bill) },
  ])
}

export function getBulkActions(
  { rights, pdfsController, changesController, deletionController }: AdminBillController,
  pickedBills: readonly Bill[],
): Action[] {
  // `toSorted` returns a copy, so the person's selection keeps its own order. Bills picked in the
  // order 12, 5, 9 are passed on as 5, 9, 12, whichever action is run.
  const sortedBills = pickedBills.toSorted((one, other) => one.id - other.id)
  return getAvailableActions([
    { label: LANG.OPEN_PDFS, isAvailable: true, run: () => pdfsController.openPdfReader(sortedBills) },
    { label: LANG.DOWNLOAD_PDFS, isAvailable: true, run: () => pdfsController.downloadPdf(sortedBills) },
    {
      label: LANG.UPDATE_CUSTOMER_DATA,
      isAvailable: rights.update,
      run: () => changesController.confirmUpdateBillUserData(sortedBills),
    },
    {
      label: LANG.DELETE,
      isAvailable: rights.delete,
      run: () => deletionController.openDeleteBillsConfirm(sortedBills),
    },
  ])
}
