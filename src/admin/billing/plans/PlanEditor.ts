import { isSameId } from '@/common/format/lookupMaps'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/laidOver'
import { globalCons } from '@/common/society/globalCons'
import type { Plan } from '@/common/society/plan'
import { validateForm } from '@/common/ui/inputs/checks'
import { parseNumber } from '@/common/ui/inputs/fields'
import { Table } from '@/common/ui/lists/Table'
import { charges, type Charge } from '@/admin/books/charge'
import { loadCurrentPlan, PLAN_REPORT, savePlan } from '@/admin/books/planRequests'

export const PLAN_TYPES = { CAM: LANG.MAINTENANCE, ELE: LANG.ELECTRICITY, OTHER: LANG.OTHER.trim() }

/** What the form changes of a plan; of none, a new one. */
const formOf = ({ id, name = '', display_order, bt_type = 'CAM', charges = [] }: Partial<Plan> = {}) => ({
  ...{ id, name, display_order: parseNumber(display_order), bt_type },
  charges: charges.map(String),
})

type PlanForm = ReturnType<typeof formOf>

const textOf = (form: PlanForm) => JSON.stringify({ ...form, charges: form.charges.toSorted() })

/** A plan's name and its charges. `PlanFields` draws it. */
export class PlanEditor extends Controller {
  billTypeObj: Omit<PlanForm, 'charges'> = formOf()
  readonly table = new Table(() => charges.rows, { count: Infinity })
  private chargesCode: string[] = []
  private opened = formOf()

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
    return textOf({ ...this.billTypeObj, charges: this.chargesCode }) !== textOf(this.opened)
  }

  /** Without a plan, the form of a new one. */
  checkCharges(plan?: Plan): void {
    this.opened = formOf(plan)
    const { charges, ...details } = this.opened
    this.billTypeObj = details
    this.chargesCode = charges
    this.table.setFilter('')
  }

  tick(ticked: readonly Charge[] = []): void {
    this.chargesCode = ticked.map(({ code }) => String(code))
  }

  async saveBillType(): Promise<boolean> {
    const codes = this.ticked.map(({ code }) => String(code))
    const isSound = validateForm([
      [this.billNameExist, this.billNameExist!, 'name'],
      [!codes.length, LANG.SELECT_AT_LEAST_ONE_CHARGE],
    ])
    if (!isSound) return false
    const { opened } = this
    const edited = { ...this.billTypeObj, charges: codes }
    const save = async () => {
      const now = opened.id ? formOf(await loadCurrentPlan({ id: opened.id })) : opened
      const { charges, ...details } = mergeChanges(now, opened, edited)
      return savePlan(details, charges)
    }
    return Boolean(await this.sendWrite('save', save, PLAN_REPORT))
  }
}
