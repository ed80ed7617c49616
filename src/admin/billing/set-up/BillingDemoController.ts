import { SetUpSteps } from '@/admin/blocks/SetUpSteps'
import type { MappedPlan } from '../plans/mapping/UnitMapping'
import { AdminScreen } from '@/admin/shell/Screen'
import { generateBillSteps, WIZARD_ROUTE } from './steps'

/**
 * Guides a society to its first bill. Steps 3 to 5 are other screens, so all that one step leaves to the next is
 * stored by `SetUpSteps`. Each step of the wizard's own has a controller that lasts while the step is shown.
 */
export class BillingDemoController extends AdminScreen {
  readonly setUp = this.addController(new SetUpSteps(this.shell))

  /** Missing until the first step has created it. */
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

  /** Goes on to the next step, unless the person has left this one while its save was out. */
  finishStep(id: string): void {
    if (this.setUp.currentStep?.id === id && this.shell.navigation.actualLocation === `/${WIZARD_ROUTE}`)
      this.setUp.goNext()
  }

  goToHome(): void {
    this.setUp.storeForLaterSteps({ isFinished: true })
    void this.shell.navigation.changeModWithView('dashboard')
  }
}
