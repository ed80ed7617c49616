import { SetUpSteps } from '@/admin/blocks/SetUpSteps'
import type { MappedPlan } from '../plans/mapping/UnitMapping'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { generateBillSteps, WIZARD_ROUTE } from './setUpSteps'

/**
 * Guides a society to its first bills. Steps 3 to 5 are other screens, so `SetUpSteps` stores the data that later steps
 * need. Each step within this wizard has its own controller, which exists while the step is shown.
 */
export class BillingDemoController extends AdminScreen {
  readonly setUp = this.addController(new SetUpSteps(this.shell))

  /** Undefined until the first step has created the plan. */
  get billPlan(): MappedPlan | undefined {
    return this.setUp.billPlan
  }

  override start(): void {
    this.setUp.startSetUp(generateBillSteps())
  }

  goToStep(id: string): void {
    const step = this.setUp.steps.find((step) => step.id === id)
    if (step) this.setUp.onBillStepsSelect(step)
  }

  /** Continues with the next step, unless the person has left this step while it was being saved. */
  continueFromStep(id: string): void {
    if (this.setUp.currentStep?.id === id && this.shell.navigation.actualLocation === `/${WIZARD_ROUTE}`)
      this.setUp.goNext()
  }

  goToHome(): void {
    this.setUp.storeForLaterSteps({ isFinished: true })
    void this.shell.navigation.changeModWithView('dashboard')
  }
}
