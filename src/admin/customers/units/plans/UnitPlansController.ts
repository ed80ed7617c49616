import { parseJsonList } from '@/common/format/parseJson'
import { isSameId } from '@/common/format/lookupMaps'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { getSignedInUser } from '@/common/session/session'
import { globalCons } from '@/common/society/globalCons'
import type { Plan } from '@/common/society/plan'
import { openPrompt, confirmDeletion } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { toIdChoices } from '@/common/ui/inputs/selection'

export class UnitPlansController extends Controller {
  /** Whether the unit has any bills. Undefined until the service has replied. */
  billFound?: boolean
  readonly userBillPlans = this.addController(new LoadedRecord(this.getUserBillPlans, getRowsIfList<Plan>))

  constructor(private readonly flatNo: string) {
    super()
  }

  get addablePlans(): Plan[] {
    const currentPlans = this.userBillPlans.value
    return (globalCons.bill_type ?? []).filter((plan) => currentPlans?.every(({ id }) => !isSameId(id, plan.id)))
  }

  override start(): void {
    void this.userBillPlans.load()
    void this.getFirstBill()
  }

  async addPlan(): Promise<void> {
    const choices = toIdChoices(this.addablePlans)
    await openPrompt({
      heading: LANG.ADD_BILL_PLAN,
      fields: { plan: { type: 'choice', label: LANG.BILL_PLAN, choices, required: LANG.UNIT_PLAN_NEEDED } },
      okLabel: LANG.ADD,
      onSave: ({ plan }) =>
        validateForm([[!plan, LANG.UNIT_PLAN_NEEDED, 'plan']]) && this.updateUserBillPLan(plan!, 'append'),
    })
  }

  async removePlan({ id, name }: Plan): Promise<void> {
    if (await confirmDeletion([LANG.DO_YOU_REALLY_WANT_TO_DELETE_THIS_BILL_PLAN, name])) {
      await this.updateUserBillPLan(id, 'remove')
    }
  }

  private getUserBillPlans() {
    return DataService.getRequest(encodedPath`getUserBillType/${getSignedInUser().societyId}/${this.flatNo}`)
  }

  private async getFirstBill(): Promise<void> {
    const bills = await this.getResultIfLatest(
      'bills',
      ignoreFailure(DataService.getRequest<unknown>(encodedPath`getBillsByFlat/${this.flatNo}`)),
    )
    if (bills !== undefined) this.billFound = parseJsonList(bills).length > 0
  }

  private async updateUserBillPLan(billTypeId: number, operation: 'append' | 'remove'): Promise<boolean> {
    const body = { billTypeId, users: [this.flatNo], [operation]: 1 }
    const sendChange = () =>
      DataService.postRequest(encodedPath`${getSignedInUser().societyId}/associateuserbilltype`, body)
    if (
      !(await this.sendWrite(`plan ${billTypeId}`, sendChange, {
        fallbackText: LANG.GETTING_SOME_PROBLEM_PLEASE_TRY_AGAIN,
      }))
    )
      return false
    void this.userBillPlans.reload()
    return true
  }
}
