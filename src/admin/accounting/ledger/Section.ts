import { Controller } from '@/common/screen/Controller'
import type { IncomeExpenseController } from './IncomeExpenseController'

/** A part of the ledger screen. It starts when it is first opened, and keeps its state while others are. */
export class Section extends Controller {
  constructor(readonly ledger: IncomeExpenseController) {
    super()
  }

  /** Runs when the section is opened again, since another one may have changed the books meanwhile. */
  refresh(): void {}
}

/** The controller of the section whose view is being drawn. */
export function useSection<T extends Section, Args extends unknown[]>(
  Class: new (ledger: IncomeExpenseController, ...args: Args) => T,
  ledger: IncomeExpenseController,
  ...args: Args
): T {
  return ledger.openSection(() => new Class(ledger, ...args))
}
