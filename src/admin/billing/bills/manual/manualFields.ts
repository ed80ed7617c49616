import { addChoiceIfMissing } from '@/admin/blocks/labels'
import { cycles, belongsToPlan } from '@/admin/books/cycle'
import { taxes } from '@/admin/books/tax'
import { LANG } from '@/common/language/texts'
import type { PlanChoice } from '@/common/society/plan'
import type { UserEntry } from '@/common/society/records'
import type { FieldsOf } from '@/common/ui/inputs/fields'
import { toUnitChoicesWithUserIds } from '@/common/ui/inputs/unitChoice'
import { getManualPlans } from '../billRecord'
import type { ChargeEntry } from './chargeEntry'
import type { ManualBill } from './manualBill'

export const getManualPlanChoices = () => getManualPlans().map(({ id, name }) => ({ value: Number(id), label: name }))

export const getCycleChoices = (plan?: PlanChoice) =>
  cycles.rows
    .filter((cycle) => belongsToPlan(cycle, plan))
    .map(({ id, cycle }) => ({ value: cycle, label: cycles.getName(id) }))

export const createBillFields = (form: ManualBill, units: readonly UserEntry[]): FieldsOf<ManualBill> => ({
  bill_type: {
    type: 'choice',
    label: LANG.BILL_PLAN,
    choices: getManualPlanChoices(),
    required: LANG.SELECT_BILL_PLAN,
  },
  billing_cycle: {
    type: 'search',
    label: LANG.BILLING_CYCLE,
    choices: addChoiceIfMissing(getCycleChoices(form.bill_type), form.billing_cycle),
  },
  user_id: {
    type: 'search',
    label: LANG.UNIT_NO,
    choices: toUnitChoicesWithUserIds(units),
    hint: LANG.ONLY_UNITS_OF_PLAN,
    isFilter: true,
  },
})

export const BILL_DATE_FIELDS: FieldsOf<ManualBill> = {
  bill_start_date: { type: 'date', label: LANG.BILL_START_DATE },
  bill_end_date: { type: 'date', label: LANG.BILL_END_DATE },
  bill_date: { type: 'date', label: LANG.BILL_DATE },
  bill_due_date: { type: 'date', label: LANG.BILL_DUE_DATE },
}

/**
 * Shows IGST for a customer in another state, and otherwise CGST and SGST. In a cloned bill, the other taxes can also
 * have amounts, and are then shown.
 */
export const createChargeEntryFields = (isIgst: boolean): FieldsOf<ChargeEntry> => ({
  name: { type: 'text', label: LANG.DISPLAY_NAME },
  amount: { type: 'amount', label: LANG.AMOUNT },
  tax_id: { type: 'choice', label: LANG.TAX, choices: taxes.choices },
  cgst: { type: 'amount', label: LANG.CGST, isVisible: ({ cgst }) => !isIgst || cgst },
  sgst: { type: 'amount', label: LANG.SGST, isVisible: ({ sgst }) => !isIgst || sgst },
  igst: { type: 'amount', label: LANG.IGST, isVisible: ({ igst }) => isIgst || igst },
})
