import { toDate } from '@/common/format/dates'
import { parseAmount } from '@/common/format/money'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import type { Check } from '@/common/ui/inputs/checks'
import type { FieldsOf } from '@/common/ui/inputs/fields'
import { hasValue } from '@/vantix/forms/fieldValues'
import type { Method, DepreciationParameters } from './depreciation'

const MAX_LIFE_YEARS = 200

export const METHOD_CHOICES: { value: Method; label: string }[] = [
  { value: 'straight', label: LANG.STRAIGHT_LINE },
  { value: 'double', label: LANG.DOUBLE_DECLINING },
  { value: 'sum', label: LANG.SUM_OF_YEARS },
  { value: 'square', label: LANG.SUM_OF_SQUARES },
]

const REQUIRED_MESSAGE = LANG.KINDLY_FILL_ALL_FIELDS

export const DEPRECIATION_PARAMETER_FIELDS: FieldsOf<DepreciationParameters> = {
  'Purchase Cost': { type: 'amount', label: LANG.PURCHASE_COST, required: REQUIRED_MESSAGE },
  'Installation Date': { type: 'date', label: LANG.INSTALLATION_DATE, required: REQUIRED_MESSAGE },
  'Salvage Value': { type: 'amount', label: LANG.SALVAGE_VALUE },
  Life: { type: 'number', label: LANG.LIFE, hint: LANG.IN_YEARS, required: REQUIRED_MESSAGE },
  'Maintenance per hr Cost': { type: 'amount', label: LANG.MAINTENANCE_PER_HOUR, min: 0 },
  DepreciationMethod: {
    type: 'choice',
    label: LANG.DEPRECIATION_METHOD,
    choices: METHOD_CHOICES,
    required: REQUIRED_MESSAGE,
  },
}

export function createParameterChecks(parameters: DepreciationParameters): Check[] {
  const [cost, salvage, life] = [
    parseAmount(parameters['Purchase Cost']),
    parseAmount(parameters['Salvage Value']),
    parseAmount(parameters.Life),
  ]
  return [
    [!hasValue(parameters['Purchase Cost']), REQUIRED_MESSAGE, 'Purchase Cost'],
    [!toDate(parameters['Installation Date']), REQUIRED_MESSAGE, 'Installation Date'],
    [!hasValue(parameters.Life), REQUIRED_MESSAGE, 'Life'],
    [
      !METHOD_CHOICES.some(({ value }) => value === parameters.DepreciationMethod),
      REQUIRED_MESSAGE,
      'DepreciationMethod',
    ],
    [cost <= 0, insertValues(LANG.MUST_BE_ABOVE_ZERO, { name: LANG.PURCHASE_COST }), 'Purchase Cost'],
    [salvage < 0 || salvage > cost, LANG.SALVAGE_OUT_OF_RANGE, 'Salvage Value'],
    [life <= 0, insertValues(LANG.MUST_BE_ABOVE_ZERO, { name: LANG.LIFE }), 'Life'],
    [life > MAX_LIFE_YEARS, insertValues(LANG.LIFE_TOO_LONG, { years: MAX_LIFE_YEARS }), 'Life'],
  ]
}
