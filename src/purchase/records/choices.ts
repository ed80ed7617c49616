import { LANG } from '@/common/language/texts'
import type { Choice } from '@/common/ui/inputs/fields'

export const PRIORITIES = [
  { value: 'high', label: LANG.HIGH },
  { value: 'normal', label: LANG.NORMAL },
  { value: 'low', label: LANG.LOW },
]

export const REQUESTERS = [
  { value: 'warehouse', label: LANG.WAREHOUSE },
  { value: 'facility', label: LANG.FACILITY },
]

export const RELATIONS = [
  { value: 'workorder', label: LANG.WORK_ORDER },
  { value: 'inventory-item', label: LANG.INVENTORY_ITEM },
]

/** A value that is none of them shows as it is. */
export const getChoiceLabel = (choices: readonly Choice[], value?: string) =>
  choices.find((choice) => choice.value === value)?.label ?? value
