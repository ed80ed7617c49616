import { markRaw } from 'vue'
import { loadPlanUnits } from '@/admin/books/planRequests'
import { DataService } from '@/common/http/DataService'
import { parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { globalCons } from '@/common/society/globalCons'
import { Table } from '@/common/ui/lists/Table'
import { BILL_PREVIEW_OPTIONS } from '../bills/billRecord'
import { parseBill, type Bill } from '@/admin/books/bill'
import { cycles, belongsToPlan, type Cycle } from '@/admin/books/cycle'
import { parseUnitsReply, type MappedPlan } from '../plans/mapping/UnitMapping'
import { SAMPLE_BILL } from './sampleFormats'

const getUserIdsOfUnits = (units: readonly string[]) =>
  Object.values(globalCons.allUsersById ?? {})
    .filter(({ flat_no }) => units.includes(String(flat_no)))
    .map(({ id }) => id)

/**
 * Step 7 of the guided billing set-up: shows the plan's bills for the cycle that was saved in step 4. The service
 * creates these bills as in a real bill run, but doesn't store them.
 */
export class PreviewStepController extends Controller {
  firstBillCycle?: Cycle
  bills: readonly Bill[] = []
  readonly table = new Table(() => this.bills, { pageSize: 1 })
  /** The reason why the cycles or the plan's units could not be loaded. */
  failure?: string
  /** The earlier step that must be completed before the preview, and a text that explains what is missing. */
  missingStep?: { step: string; text: string }

  constructor(
    private readonly plan: MappedPlan,
    private readonly billCycleName?: string,
  ) {
    super()
  }

  /** A bill with placeholder data, which is shown if the service has created no bills. */
  get sampleBill(): Bill {
    return parseBill({ ...SAMPLE_BILL, bill_type: this.plan.id, billing_month: this.firstBillCycle?.cycle })
  }

  override start(): void {
    void this.preview()
  }

  async preview(): Promise<void> {
    this.failure = this.missingStep = undefined
    const cycle = (this.firstBillCycle = await this.getBillCycles())
    const userIds = cycle && (await this.getBillTypeUser())
    if (userIds) await this.generateBill(cycle, userIds)
  }

  /**
   * Finds the cycle that the person saved in an earlier step. Several cycles can have the name `billCycleName`, so the
   * last one of this plan is used. If the plan has none, returns the last one of any plan, or else the plan's last
   * cycle.
   */
  private async getBillCycles(): Promise<Cycle | undefined> {
    await this.getResultIfLatest('cycles', cycles.reload())
    this.failure = cycles.failure
    if (this.failure) return undefined
    const namedCycles = cycles.rows.filter(({ display_name }) => display_name && display_name === this.billCycleName)
    const findLastOfPlan = (rows: readonly Cycle[]) => rows.findLast((cycle) => belongsToPlan(cycle, this.plan.id))
    const cycle = findLastOfPlan(namedCycles) ?? namedCycles.at(-1) ?? findLastOfPlan(cycles.rows)
    if (!cycle) this.missingStep = { step: '4', text: LANG.PLAN_HAS_NO_CYCLE }
    return cycle
  }

  private async getBillTypeUser(): Promise<number[] | undefined> {
    const outcome = await this.getReplyOrFailureReason(
      'units',
      loadPlanUnits(this.plan),
      (reply) => !!parseUnitsReply(reply),
    )
    this.failure = outcome?.reason
    if (!outcome?.reply) return undefined
    const ids = getUserIdsOfUnits(parseUnitsReply(outcome.reply)!)
    if (ids.length) return ids
    this.missingStep = { step: '6', text: LANG.PLAN_HAS_NO_UNITS }
  }

  private async generateBill({ cycle }: Cycle, user_ids: number[]): Promise<void> {
    const genBills = {
      bill_type: this.plan.id,
      billing_cycle: cycle,
      billing_month: cycle,
      block: '',
      tower: '',
      user_ids,
    }
    const request = () => DataService.postRequest('generatePreviewBillsByUsers', genBills)
    const reply = await this.sendWrite('preview', request, BILL_PREVIEW_OPTIONS)
    this.bills = markRaw(parseListReply<object>(reply).rows.map(parseBill))
  }
}
