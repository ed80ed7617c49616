import { LANG } from '@/common/language/texts'
import type { Choice } from '@/common/ui/inputs/fields'

export const PRIORITY_CHOICES = [
  { value: 'high', label: LANG.HIGH },
  { value: 'normal', label: LANG.NORMAL },
  { value: 'low', label: LANG.LOW },
]

export const REQUESTER_CHOICES = [
  { value: 'warehouse', label: LANG.WAREHOUSE },
  { value: 'facility', label: LANG.FACILITY },
]

export const RELATED_TO_CHOICES = [
  { value: 'workorder', label: LANG.WORK_ORDER },
  { value: 'inventory-item', label: LANG.INVENTORY_ITEM },
]

export const getChoiceLabel = (choices: readonly Choice[], value?: string) =>
  choices.find((choice) => choice.value === value)?.label ?? value
