import { onActivated, onDeactivated } from 'vue'
import { Controller } from '@/common/screen/Controller'
import { useController } from '@/common/screen/useController'
import type { IncomeExpenseController } from './IncomeExpenseController'

/** A part of the ledger screen. It starts when it is first opened, and keeps its state while others are. */
export class Section extends Controller {
  constructor(readonly ledger: IncomeExpenseController) {
    super()
  }

  /** It is opened again, and another section may have changed the books meanwhile. */
  refresh(): void {}
}

export function useSection<T extends Section, Args extends unknown[]>(Class: new (...args: Args) => T, ...args: Args) {
  const section = useController(Class, ...args)
  let wasLeft = false
  onDeactivated(() => (wasLeft = true))
  onActivated(() => wasLeft && section.refresh())
  return section
}
