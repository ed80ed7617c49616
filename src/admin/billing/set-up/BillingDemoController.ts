import { SetUpSteps } from '@/admin/blocks/SetUpSteps'
import type { MappedPlan } from '../plans/mapping/UnitMapping'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { generateBillSteps, WIZARD_ROUTE } from './setUpSteps'

/**
 * Guides a society to its first bills. Steps 3 to 5 are other screens, so `SetUpSteps` stores the data that later steps
 * need. Each step within this wizard has its own controller, which exists while the step is shown.
 */
export class BillingDemoController extends AdminScreen {
  readonly billingSetUp = this.addController(new SetUpSteps(this.shell))

  /** Undefined until the first step has created the plan. */
  get billPlan(): MappedPlan | undefined {
    return this.billingSetUp.billPlan
  }

  override start(): void {
    this.billingSetUp.startSetUp(generateBillSteps())
  }

  goToStep(id: string): void {
    const step = this.billingSetUp.steps.find((step) => step.id === id)
    if (step) this.billingSetUp.onBillStepsSelect(step)
  }

  /** Continues with the next step, unless the person has left this step while it was being saved. */
  continueFromStep(id: string): void {
    if (this.billingSetUp.currentStep?.id === id && this.shell.navigation.actualLocation === `/${WIZARD_ROUTE}`)
      this.billingSetUp.goNext()
  }

  goToHome(): void {
    this.billingSetUp.storeForLaterSteps({ isFinished: true })
    void this.shell.navigation.changeModWithView('dashboard')
  }
}
