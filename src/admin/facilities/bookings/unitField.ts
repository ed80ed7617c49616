import { LANG } from '@/common/language/texts'
import type { Field } from '@/common/ui/inputs/fields'
import { getUserChoices } from '@/common/ui/inputs/unitChoice'

/** Chooses a unit, and answers the id of its user. */
export const createUnitField = (requiredMessage: string): Field<object> => ({
  type: 'search',
  label: LANG.UNIT,
  required: requiredMessage,
  choices: getUserChoices,
})
