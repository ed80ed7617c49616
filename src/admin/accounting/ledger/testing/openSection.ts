import { openScreen } from '@/admin/testing/openScreen'
import { answerDialog, demo, waitUntilSettled, getTopmostDialogProps, startController } from '@/common/testing/harness'
import { createForm, type Fields } from '@/common/ui/inputs/fields'
import { IncomeExpenseController } from '../IncomeExpenseController'
import type { Section } from '../Section'

/** Opens the ledger screen and one of its sections. */
export async function openSection<T extends Section, Args extends unknown[]>(
  Class: new (ledger: IncomeExpenseController, ...args: Args) => T,
  ...args: Args
): Promise<T> {
  return startController(new Class(await openScreen(IncomeExpenseController), ...args))
}

/** Adds the payment server's path: "POST addgroup" becomes "POST payment/v1/society/12/addgroup". */
export const getLedgerRoute = (call: string) => call.replace(' ', ' payment/v1/society/12/')

export const getSentBodies = (call: string) => demo.getBodies(getLedgerRoute(call))

/** Changes these values in the open dialog, and saves it. */
export async function submitDialog(changedValues: object = {}): Promise<void> {
  await waitUntilSettled()
  await answerDialog({ ...createForm(getTopmostDialogProps()!.fields as Fields), ...changedValues })
}
