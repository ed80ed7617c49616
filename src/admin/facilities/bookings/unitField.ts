import { LANG } from '@/common/language/texts'
import type { Field } from '@/common/ui/inputs/fields'
import { getUnitChoicesWithUserIds } from '@/common/ui/inputs/unitChoice'

/** A field for choosing a unit. Its value is the id of the unit's user. */
export const createUnitField = (requiredMessage: string): Field<object> => ({
  type: 'search',
  label: LANG.UNIT,
  required: requiredMessage,
  choices: getUnitChoicesWithUserIds,
})
