import { Controller } from '@/common/screen/Controller'
import type { IncomeExpenseController } from './IncomeExpenseController'

/**
 * The controller of one section of the ledger screen. It starts when the section is first opened, and keeps its state
 * while another section is open.
 */
export class Section extends Controller {
  constructor(readonly ledger: IncomeExpenseController) {
    super()
  }

  /** Called when the section is opened again, because another section may have changed the data meanwhile. */
  refresh(): void {}
}

/** Returns the section's controller. Call it in the section's view. */
export function useSection<T extends Section, Args extends unknown[]>(
  Class: new (ledger: IncomeExpenseController, ...args: Args) => T,
  ledger: IncomeExpenseController,
  ...args: Args
): T {
  return ledger.openSection(() => new Class(ledger, ...args))
}
