import { openScreen } from '@/admin/testing/openScreen'
import { answerDialog, demo, waitUntilSettled, getTopmostDialogProps, started } from '@/common/testing/harness'
import { createForm, type Fields } from '@/common/ui/inputs/fields'
import { IncomeExpenseController } from '../IncomeExpenseController'
import type { Section } from '../Section'

/** Opens the ledger screen and one of its sections. */
export async function openSection<T extends Section, Args extends unknown[]>(
  Class: new (ledger: IncomeExpenseController, ...args: Args) => T,
  ...args: Args
): Promise<T> {
  return started(new Class(await openScreen(IncomeExpenseController), ...args))
}

/** A route of the payment server: `ledgerCall('POST addgroup')`. */
export const ledgerCall = (call: string) => call.replace(' ', ' payment/v1/society/12/')

export const bodiesOf = (call: string) => demo.bodies(ledgerCall(call))

/** Saves the open dialog with these values changed. */
export async function saveDialog(typed: object = {}): Promise<void> {
  await waitUntilSettled()
  await answerDialog({ ...createForm(getTopmostDialogProps()!.fields as Fields), ...typed })
}
