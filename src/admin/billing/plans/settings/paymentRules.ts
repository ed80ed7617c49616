import { parseJsonList } from '@/common/format/parseJson'
import { LANG } from '@/common/language/texts'
import type { PaymentRules } from '@/common/society/plan'
import { parseNumber, isNumeric, type Field } from '@/common/ui/inputs/fields'

export type PaymentRuleName = keyof PaymentRules

export const PAYMENT_RULE_FIELDS: Record<PaymentRuleName, Field> = {
  decimal: { type: 'number', label: LANG.DECIMAL_PLACES, hint: LANG.DECIMAL_PAYMENT_MSG, min: 0 },
  fixed_amounts: { type: 'text', label: LANG.FIXED_AMOUNT, placeholder: '500,1000,2000' },
  max: { type: 'amount', label: LANG.MAXIMUM_AMOUNT, hint: LANG.MAXIMUM_AMOUNT_MSG },
  min: { type: 'amount', label: LANG.MINIMUM_AMOUNT, hint: LANG.MINIMUM_AMOUNT_MSG },
  remarks: { type: 'text', label: LANG.REMARKS },
  min_credit: { type: 'text', label: LANG.MINIMUM_CREDIT, hint: LANG.MINIMUM_AMOUNT_RECCHARGE },
  chk_bill_amt: { type: 'text', label: LANG.CHECK_BILL_AMOUNT, hint: LANG.CHECK_SELECTER_BILL_TYPE },
}

/** If a rule is switched off, the form keeps its value, but the value is not saved. */
export interface RuleRow {
  name: PaymentRuleName
  isOn: boolean
  value: unknown
}

export const toRuleRows = (rules: PaymentRules): RuleRow[] =>
  (Object.keys(PAYMENT_RULE_FIELDS) as PaymentRuleName[]).map((name) => {
    const value = rules[name]
    const formValue = isNumeric(PAYMENT_RULE_FIELDS[name])
      ? parseNumber(value)
      : value instanceof Object
        ? parseJsonList(value).join()
        : value
    return { name, isOn: name in rules, value: formValue }
  })

/** Stored rules for which the form has no field are kept. */
export function toPaymentRules(rows: readonly RuleRow[], stored: PaymentRules): PaymentRules {
  const toSentValue = ({ name, value }: RuleRow) => (name === 'fixed_amounts' ? String(value).split(',') : value)
  return { ...stored, ...Object.fromEntries(rows.map((row) => [row.name, row.isOn ? toSentValue(row) : undefined])) }
}
