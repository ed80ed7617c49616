import { isSuccess } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { globalCons } from '@/common/society/globalCons'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { popupMsg } from '@/common/ui/messages'
import { PLAN_WRITE_OPTIONS, savePlan } from '@/admin/books/planRequests'
import type { BillingDemoController } from './BillingDemoController'

interface PlanType {
  name: string
  /** The plan's `bt_type`. */
  type: string
}

/** Step 1: creates a plan without charges. Its name says what it bills, such as "Water". */
export class PlanStepController extends Controller {
  readonly planTypes: PlanType[] = [
    { name: LANG.MAINTENANCE, type: 'CAM' },
    { name: LANG.ELECTRICITY, type: 'ELE' },
    { name: LANG.WATER, type: 'OTHER' },
    { name: LANG.RENT, type: 'OTHER' },
  ]
  selectedPlan?: PlanType

  constructor(private readonly wizard: BillingDemoController) {
    super()
  }

  async openAddPlanDialog(): Promise<void> {
    const fields = { planName: { type: 'text', label: LANG.BILL_PLAN_NAME, required: true } } as const
    await openPrompt({
      heading: LANG.ADD_BILL_PLAN,
      fields,
      okLabel: LANG.ADD,
      onSave: async ({ planName }) => this.addRestBillPlan(planName),
    })
  }

  addRestBillPlan(name: string): boolean {
    const isTaken = this.planTypes.some((other) => other.name.toLowerCase() === name.toLowerCase())
    if (!validateForm([[isTaken, insertValues(LANG.BILL_NAME_EXISTS, { name }), 'planName']])) return false
    this.planTypes.push({ name, type: 'OTHER' })
    this.selectedPlan = this.planTypes.at(-1)
    return true
  }

  /** If the person returns to this step and chooses no type, the existing plan is used. */
  async addBills(): Promise<void> {
    const { selectedPlan, wizard } = this
    if (!validateForm([[!selectedPlan && !wizard.billPlan, LANG.PLEASE_SELECT_BILL_TYPE, 'plan']])) return
    if (!selectedPlan || (await this.addBillPlan(selectedPlan))) wizard.continueFromStep('1')
  }

  private async addBillPlan({ name, type }: PlanType): Promise<boolean> {
    const { shell, billingSetUp } = this.wizard
    const createPlan = async () => {
      const reply = await savePlan({ name, display_order: 1, bt_type: type }, [])
      if (isSuccess(reply)) await shell.society.reloadAfterChange('plans')
      return reply
    }
    const reply = await this.sendWrite('plan', createPlan, { ...PLAN_WRITE_OPTIONS, successText: false })
    if (!reply) return false
    // The reply doesn't always contain the new plan. Then the plan is found by its name in the reloaded list.
    const billPlan = reply.data?.id ? reply.data : globalCons.bill_type?.findLast((plan) => plan.name === name)
    if (billPlan) billingSetUp.storeForLaterSteps({ billPlan, billCycleName: undefined })
    else popupMsg({ error: LANG.GETTING_SOME_PROBLEM_PLEASE_TRY_AGAIN })
    return Boolean(billPlan)
  }
}
