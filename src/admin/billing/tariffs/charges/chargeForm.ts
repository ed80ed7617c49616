import { charges, type Charge, type ChargeConfig, type ChargeRules } from '@/admin/books/charge'
import { TAX_JSON_FIELDS, taxes } from '@/admin/books/tax'
import { getUsablePlans } from '@/admin/books/usablePlans'
import { isSameId } from '@/common/format/lookupMaps'
import { LANG } from '@/common/language/texts'
import { undefinedToNull, stringifyJsonFields } from '@/common/society/jsonFields'
import type { Plan } from '@/common/society/plan'
import { isFlagSet } from '@/common/society/records'
import type { Check } from '@/common/ui/inputs/checks'
import { parseNumber } from '@/common/ui/inputs/fields'

/**
 * The form's values: a charge's fields, and three values from its `config`. The charge's `rules` are edited in
 * `RulesEditor`.
 */
export type ChargeForm = Partial<Charge> & { meterNo?: number; int_method?: string; mergedPlan?: number | string }

export const NEW_CHARGE_DEFAULTS: Partial<Charge> = {
  unit_column: 'FIXED',
  applicable: 'ALL',
  charge_frequency: 'PERCYCLE',
  factor: 'CYCLE',
}

const SUGGESTED_CHARGE: Partial<Charge> = {
  ...NEW_CHARGE_DEFAULTS,
  name: 'Monthly charge',
  tariff_name: 'Monthly tariff',
  code: '340',
  unit: 'New Unit',
  type: 'SERVICE',
  min_charge: 200,
  calc_order: 1,
  disp_order: 1,
  tariff_order: 1,
  report_order: '3',
  tax_id: '199',
  sac_code: '201990',
  gl_code: 'Gl0098',
  profit_center: '10%',
  is_inc_metered: 0,
  config: { meter_no: 0 },
  rules: { cluster: {} },
}

/**
 * The charge that the billing set-up suggests, with an unused code. Its tax is left out if the society lacks this tax.
 */
export function createSuggestedCharge(): Partial<Charge> {
  let code = Number(SUGGESTED_CHARGE.code)
  while (charges.rows.some((charge) => isSameId(charge.code, code))) code++
  return { ...SUGGESTED_CHARGE, code: String(code), tax_id: taxes.findById(SUGGESTED_CHARGE.tax_id)?.id }
}

const NUMBER_FIELDS = ['charge', 'min_charge', 'calc_order', 'disp_order', 'tariff_order', 'report_order'] as const

export const NAME_PATTERN = /^[\p{L}\p{M}& ]{1,256}$/u

export const getEndDate = ({ to_date }: Partial<Charge>) => (to_date === '0000-00-00' ? '' : to_date)

/** A field whose JSON text can't be parsed still contains the text, not an object. Such a field counts as missing. */
export const objectOrUndefined = <T extends object>(field: T | null | undefined) =>
  (typeof field === 'object' && field) || undefined

export function toChargeForm(charge: Partial<Charge>): ChargeForm {
  const config = objectOrUndefined(charge.config)
  const numbersSentAsText = NUMBER_FIELDS.filter((field) => typeof charge[field] === 'string')
  return {
    ...charge,
    ...Object.fromEntries(numbersSentAsText.map((field) => [field, parseNumber(charge[field])])),
    to_date: getEndDate(charge),
    is_advance: isFlagSet(charge.is_advance),
    is_include_tariff: isFlagSet(charge.is_include_tariff),
    config,
    meterNo: parseInt(String(config?.meter_no)) || 0,
    int_method: config?.int_method,
    mergedPlan: config?.fetch_bill?.bill_type,
  }
}

export const getPlansWithCharge = (code: string | undefined, plans: readonly Plan[] = []) =>
  plans.filter(({ charges }) => code && charges?.some((chargeCode) => isSameId(chargeCode, code)))

/** If a plan with e-invoices contains the charge, the charge needs a type and a tax code. */
export function validateForIRN({ code, type, sac_code }: ChargeForm): Check[] {
  const isInvoiced = getPlansWithCharge(code, getUsablePlans()).some((plan) =>
    isFlagSet(plan.custom_bill_config?.irn_config?.enable),
  )
  return [
    [isInvoiced && !type, LANG.IRN_CONFIG_CHARGE_TYPE_ID_REQUIRED, 'type'],
    [isInvoiced && !sac_code, LANG.IRN_CONFIG_CHARGE_SAC_HSN_CODE_ID_REQUIRED, 'sac_code'],
  ]
}

export const createDateChecks = ({ from_date, to_date }: ChargeForm): Check[] => [
  [to_date && from_date && from_date > to_date, LANG.FROM_DATE_SHOULD_BE_LESS_THAN_TO_DATE, 'from_date'],
  [to_date && !from_date, LANG.FROM_DATE_SHOULD_BE_REQUIRED, 'from_date'],
]

export function createChargeBody({ meterNo, int_method, mergedPlan, ...charge }: ChargeForm, rules: ChargeRules) {
  const config: ChargeConfig = {
    ...charge.config,
    meter_no: meterNo ?? 0,
    int_method,
    fetch_bill: mergedPlan ? { ...charge.config?.fetch_bill, bill_type: mergedPlan } : undefined,
  }
  return {
    ...(charge.id ? undefinedToNull(charge) : charge),
    is_inc_metered: Number(isFlagSet(charge.is_inc_metered)),
    is_advance: charge.is_advance ? 1 : charge.is_advance,
    tax_id: charge.tax_id || (charge.id ? null : undefined),
    tax: charge.tax && stringifyJsonFields(charge.tax, TAX_JSON_FIELDS),
    rules: JSON.stringify(rules),
    config,
  }
}
