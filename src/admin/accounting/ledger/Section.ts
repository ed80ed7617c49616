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

/** Call this in a section's view. It returns the section's controller, which is created only the first time. */
export function useSection<T extends Section, Args extends unknown[]>(
  Class: new (ledger: IncomeExpenseController, ...args: Args) => T,
  ledger: IncomeExpenseController,
  ...args: Args
): T {
  return ledger.startOrRefreshSection(() => new Class(ledger, ...args))
}
