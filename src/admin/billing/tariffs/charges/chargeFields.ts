import { toChoicesWithStored, addChoiceIfMissing } from '@/admin/blocks/labels'
import { taxes } from '@/admin/books/tax'
import { findPlan, getPlanChoices } from '@/admin/books/usablePlans'
import { LANG } from '@/common/language/texts'
import { globalCons } from '@/common/society/globalCons'
import { isFlagSet, type Flag } from '@/common/society/records'
import type { Field, FieldsOf } from '@/common/ui/inputs/fields'
import {
  APPLICABILITY_LABELS,
  CHARGE_BASIS_LABELS,
  CHARGE_TYPE_LABELS,
  FACTOR_LABELS,
  FREQUENCY_LABELS,
  intMethodList,
} from './chargeChoices'
import type { ChargeForm } from './chargeForm'

type FormSection = FieldsOf<ChargeForm>

const createChoiceField = (
  name: keyof ChargeForm,
  label: string,
  labels: Record<string, string>,
): Field<ChargeForm> => ({
  type: 'choice',
  label,
  choices: (form) => toChoicesWithStored(labels, form[name] as string),
})

const getMethodLabels = ({ unit_column }: ChargeForm) => unit_column && intMethodList[unit_column]

export const NAME_FIELDS: FormSection = {
  name: { type: 'text', label: LANG.CHARGE_NAME, required: true, maxlength: 256 },
  tariff_name: { type: 'text', label: LANG.DISPLAY_NAME },
  code: { type: 'text', label: LANG.CHARGE_CODE },
}

export const BASIS_FIELDS: FormSection = {
  unit_column: { ...createChoiceField('unit_column', LANG.UNIT_COLUMN, CHARGE_BASIS_LABELS), required: true },
  mergedPlan: {
    type: 'choice',
    label: LANG.BILL_PLAN,
    required: LANG.KINDLY_SELECT_THE_BILL_PLAN_TO_MERGE_AS_CHARGE,
    choices: ({ mergedPlan }) => addChoiceIfMissing(getPlanChoices(), mergedPlan, findPlan(mergedPlan)?.name),
    isVisible: ({ unit_column }) => unit_column === 'BILL',
  },
  int_method: {
    type: 'choice',
    label: LANG.CALCULATION_METHOD,
    choices: (form) => toChoicesWithStored(getMethodLabels(form), form.int_method),
    isVisible: getMethodLabels,
  },
  unit: { type: 'text', label: LANG.TARIFF_UNIT },
  meterNo: {
    type: 'number',
    label: LANG.METER_NO,
    min: 0,
    isVisible: ({ meterNo }) => meterNo || isFlagSet(globalCons.societyConfigurations?.multi_meter as Flag),
  },
  formula: {
    type: 'lines',
    label: LANG.FORMULA,
    hint: LANG.FORMULA_TT,
    required: true,
    rows: 2,
    isVisible: ({ unit_column }) => unit_column === 'FORMULA',
  },
}

export const APPLICABILITY_FIELDS: FormSection = {
  applicable: createChoiceField('applicable', LANG.APPLICABLE_ON, APPLICABILITY_LABELS),
  charge_frequency: createChoiceField('charge_frequency', LANG.CHARGE_FREQUENCY, FREQUENCY_LABELS),
  factor: createChoiceField('factor', LANG.FACTOR, FACTOR_LABELS),
  from_date: { type: 'date', label: LANG.APPLICABLE_FROM },
  to_date: { type: 'date', label: LANG.APPLICABLE_TO },
  is_advance: { type: 'checkbox', label: LANG.IS_ADVANCE_CHARGE },
  is_inc_metered: { type: 'checkbox', label: LANG.INCLUDE_METER_CHARGE },
}

export const ACCOUNTING_FIELDS: FormSection = {
  tax_id: { type: 'choice', label: LANG.TAX, choices: ({ tax_id }) => addChoiceIfMissing(taxes.choices, tax_id) },
  type: createChoiceField('type', LANG.CHARGE_TYPE, CHARGE_TYPE_LABELS),
  sac_code: { type: 'text', label: LANG.HSN_CODE },
  gl_code: { type: 'text', label: LANG.GL_CODE },
  profit_center: { type: 'text', label: LANG.PROFIT_CENTER },
}

export const SORT_ORDER_FIELDS: FormSection = {
  calc_order: { type: 'number', label: LANG.CALCULATION_ORDER },
  disp_order: { type: 'number', label: LANG.DISPLA_ORDER },
  tariff_order: { type: 'number', label: LANG.TARIFF_ORDER },
  report_order: { type: 'number', label: LANG.REPORT_ORDER, hint: LANG.ZERO_KEEPS_OUT_OF_REPORTS },
  is_include_tariff: { type: 'checkbox', label: LANG.IS_DISPLAY_IN_TARIFF },
}
