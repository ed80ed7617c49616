import { isSameId } from '@/common/format/lookupMaps'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { globalCons } from '@/common/society/globalCons'
import type { Plan } from '@/common/society/plan'
import { passes } from '@/common/ui/inputs/checks'
import { asNumber } from '@/common/ui/inputs/fields'
import { Table } from '@/common/ui/lists/Table'
import { charges, type Charge } from '@/admin/books/charge'
import { PLAN_REPORT, savePlan, type PlanDetails } from '@/admin/books/planRequests'

export const PLAN_TYPES = { CAM: LANG.MAINTENANCE, ELE: LANG.ELECTRICITY, OTHER: LANG.OTHER.trim() }

/** A plan's name and its charges. `PlanFields` draws it. */
export class PlanEditor extends Controller {
  billTypeObj: PlanDetails = {}
  readonly table = new Table(() => charges.rows, { count: Infinity })
  private chargesCode: string[] = []
  private opened = ''

  /** A code that no charge has ticks nothing, and so is not saved again. */
  get ticked(): Charge[] {
    return charges.rows
      .filter(({ code }) => this.chargesCode.includes(String(code)))
      .sort((one, other) => one.id - other.id)
  }

  /** Says so when another plan has the typed name. */
  get billNameExist(): string | undefined {
    const { id, name = '' } = this.billTypeObj
    const isNamesake = (plan: Plan) => !isSameId(plan.id, id) && plan.name?.toLowerCase() === name.toLowerCase()
    return name && globalCons.bill_type?.some(isNamesake) ? fill(LANG.PLAN_NAME_EXISTS, { name }) : undefined
  }

  get isChanged(): boolean {
    return this.content !== this.opened
  }

  /** Without a plan, the form of a new one. */
  checkCharges(plan?: Plan): void {
    const { id, name = '', display_order, bt_type = 'CAM', charges } = plan ?? {}
    this.billTypeObj = { id, name, display_order: asNumber(display_order), bt_type }
    this.chargesCode = Array.isArray(charges) ? charges.map(String) : []
    this.opened = this.content
    this.table.setFilter('')
  }

  tick(ticked: readonly Charge[] = []): void {
    this.chargesCode = ticked.map(({ code }) => String(code))
  }

  async saveBillType(): Promise<boolean> {
    const codes = this.ticked.map(({ code }) => String(code))
    const isSound = passes([
      [this.billNameExist, this.billNameExist!, 'name'],
      [!codes.length, LANG.SELECT_AT_LEAST_ONE_CHARGE],
    ])
    return isSound && Boolean(await this.send('save', () => savePlan(this.billTypeObj, codes), PLAN_REPORT))
  }

  private get content(): string {
    return JSON.stringify([this.billTypeObj, [...this.chargesCode].sort()])
  }
}
