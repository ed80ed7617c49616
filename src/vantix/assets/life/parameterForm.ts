import { toDate } from '@/common/format/dates'
import { parseAmount } from '@/common/format/money'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import type { Check } from '@/common/ui/inputs/checks'
import type { FieldsOf } from '@/common/ui/inputs/fields'
import { hasValue } from '@/vantix/forms/fieldValues'
import type { Method, Parameters } from './depreciation'

const LONGEST_LIFE = 200

export const METHOD_CHOICES: { value: Method; label: string }[] = [
  { value: 'straight', label: LANG.STRAIGHT_LINE },
  { value: 'double', label: LANG.DOUBLE_DECLINING },
  { value: 'sum', label: LANG.SUM_OF_YEARS },
  { value: 'square', label: LANG.SUM_OF_SQUARES },
]

const needed = LANG.KINDLY_FILL_ALL_FIELDS

export const PARAMETER_FIELDS: FieldsOf<Parameters> = {
  'Purchase Cost': { type: 'amount', label: LANG.PURCHASE_COST, required: needed },
  'Installation Date': { type: 'date', label: LANG.INSTALLATION_DATE, required: needed },
  'Salvage Value': { type: 'amount', label: LANG.SALVAGE_VALUE },
  Life: { type: 'number', label: LANG.LIFE, hint: LANG.IN_YEARS, required: needed },
  'Maintenance per hr Cost': { type: 'amount', label: LANG.MAINTENANCE_PER_HOUR, min: 0 },
  DepreciationMethod: { type: 'choice', label: LANG.DEPRECIATION_METHOD, choices: METHOD_CHOICES, required: needed },
}

export function parameterChecks(given: Parameters): Check[] {
  const [cost, salvage, life] = [
    parseAmount(given['Purchase Cost']),
    parseAmount(given['Salvage Value']),
    parseAmount(given.Life),
  ]
  return [
    [!hasValue(given['Purchase Cost']), needed, 'Purchase Cost'],
    [!toDate(given['Installation Date']), needed, 'Installation Date'],
    [!hasValue(given.Life), needed, 'Life'],
    [!METHOD_CHOICES.some(({ value }) => value === given.DepreciationMethod), needed, 'DepreciationMethod'],
    [cost <= 0, fill(LANG.MUST_BE_ABOVE_ZERO, { name: LANG.PURCHASE_COST }), 'Purchase Cost'],
    [salvage < 0 || salvage > cost, LANG.SALVAGE_OUT_OF_RANGE, 'Salvage Value'],
    [life <= 0, fill(LANG.MUST_BE_ABOVE_ZERO, { name: LANG.LIFE }), 'Life'],
    [life > LONGEST_LIFE, fill(LANG.LIFE_TOO_LONG, { years: LONGEST_LIFE }), 'Life'],
  ]
}
