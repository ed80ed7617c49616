import { isSameId } from '@/common/format/lookupMaps'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { globalCons } from '@/common/society/globalCons'
import type { Plan } from '@/common/society/plan'
import { validateForm } from '@/common/ui/inputs/checks'
import { parseNumber } from '@/common/ui/inputs/fields'
import { Table } from '@/common/ui/lists/Table'
import { charges, type Charge } from '@/admin/books/charge'
import { loadCurrentPlanVersion, PLAN_WRITE_OPTIONS, savePlan } from '@/admin/books/planRequests'

export const PLAN_TYPES = { CAM: LANG.MAINTENANCE, ELE: LANG.ELECTRICITY, OTHER: LANG.OTHER.trim() }

/** The fields of a plan that the form can change. Without a plan, they have the values of a new one. */
const toPlanForm = ({ id, name = '', display_order, bt_type = 'CAM', charges = [] }: Partial<Plan> = {}) => ({
  ...{ id, name, display_order: parseNumber(display_order), bt_type },
  charges: charges.map(String),
})

type PlanForm = ReturnType<typeof toPlanForm>

const serializeForm = (form: PlanForm) => JSON.stringify({ ...form, charges: form.charges.toSorted() })

/** The form for a plan's name and charges. `PlanFields` renders it. */
export class PlanEditor extends Controller {
  billTypeObj: Omit<PlanForm, 'charges'> = toPlanForm()
  readonly table = new Table(() => charges.rows, { pageSize: Infinity })
  private chargesCode: string[] = []
  private originalForm = toPlanForm()

  /** The ticked charges. If the plan contains a code for which there is no charge, a save removes the code. */
  get tickedCharges(): Charge[] {
    return charges.rows
      .filter(({ code }) => this.chargesCode.includes(String(code)))
      .sort((one, other) => one.id - other.id)
  }

  get billNameExist(): string | undefined {
    const { id, name = '' } = this.billTypeObj
    const hasSameName = (plan: Plan) => !isSameId(plan.id, id) && plan.name?.toLowerCase() === name.toLowerCase()
    return name && globalCons.bill_type?.some(hasSameName) ? insertValues(LANG.PLAN_NAME_EXISTS, { name }) : undefined
  }

  get isChanged(): boolean {
    return serializeForm({ ...this.billTypeObj, charges: this.chargesCode }) !== serializeForm(this.originalForm)
  }

  /** Fills the form with the plan or, if there is none, with the values of a new plan. */
  checkCharges(plan?: Plan): void {
    this.originalForm = toPlanForm(plan)
    const { charges, ...details } = this.originalForm
    this.billTypeObj = details
    this.chargesCode = charges
    this.table.setFilter('')
  }

  setTickedCharges(tickedCharges: readonly Charge[] = []): void {
    this.chargesCode = tickedCharges.map(({ code }) => String(code))
  }

  async saveBillType(): Promise<boolean> {
    const chargeCodes = this.tickedCharges.map(({ code }) => String(code))
    const isValid = validateForm([
      [this.billNameExist, this.billNameExist!, 'name'],
      [!chargeCodes.length, LANG.SELECT_AT_LEAST_ONE_CHARGE],
    ])
    if (!isValid) return false
    const { originalForm } = this
    const editedForm = { ...this.billTypeObj, charges: chargeCodes }
    const mergeAndSavePlan = async () => {
      const currentForm = originalForm.id
        ? toPlanForm(await loadCurrentPlanVersion({ id: originalForm.id }))
        : originalForm
      const { charges, ...details } = mergeChanges(currentForm, originalForm, editedForm)
      return savePlan(details, charges)
    }
    return Boolean(await this.sendWrite('save', mergeAndSavePlan, PLAN_WRITE_OPTIONS))
  }
}
