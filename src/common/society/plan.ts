import { parseJsonList } from '../format/parseJson'
import type { Amount } from '../format/money'
import { parseJsonFields } from './jsonFields'
import type { Flag } from './records'

export interface PlanSettings {
  /** "manual" for a plan whose bills are entered by hand. */
  type?: string
  provisional?: Flag
  /** The date of a bill may be before the beginning of its period. */
  is_advance_bill?: Flag
  [other: string]: unknown
}

/** The rules for payments of a plan's bills. Each field is a rule, and is missing if the rule is switched off. */
export interface PaymentRules {
  min?: Amount
  max?: Amount
  decimal?: number
  fixed_amounts?: string[]
  remarks?: unknown
  min_credit?: unknown
  chk_bill_amt?: unknown
}

export interface EInvoiceSettings {
  enable?: Flag
  config?: Partial<Record<'token' | 'owner_id' | 'gstin', string>>
  seller_details?: Partial<Record<'name' | 'address' | 'location' | 'pin' | 'state_code' | 'gstin_no', string>>
}

/** A group of charges that are billed together to the units of the plan. The services call it "bill type". */
export interface Plan {
  id: number
  name: string
  code: string
  /** The codes of its charges. */
  charges?: string[]
  /** If a unit has several plans, the one with the lowest number is its default. */
  display_order?: number | string
  /** "CAM" for common area maintenance, "ELE" for electricity, or "OTHER". */
  bt_type: string
  /** The name of its bill format. */
  template_name: string
  custom_bill_config?: { settings?: PlanSettings; pmt_validations?: PaymentRules; irn_config?: EInvoiceSettings } | null
}

export const PLAN_JSON_FIELDS = ['charges', 'custom_bill_config'] as const

export function parsePlan(rawPlan: object): Plan {
  const plan = parseJsonFields<Plan>(rawPlan, PLAN_JSON_FIELDS)
  plan.charges = parseJsonList(plan.charges)
  const config = plan.custom_bill_config
  // The service sends empty settings as `[]`. If a field were set on this array, `JSON.stringify` would omit the field.
  return Array.isArray(config?.settings) ? { ...plan, custom_bill_config: { ...config, settings: {} } } : plan
}

/** A plan's id, as a number or a text, or "ALL". */
export type PlanChoice = number | string | null

/** Undefined if no single plan is chosen. */
export const getPlanId = (choice: PlanChoice | undefined) => Number(choice) || undefined
