import type { InstructionType } from '@/vantix/records/instruction'

// Not translated, because the service stores and evaluates these words.
const CONDITIONS_BY_TYPE: Partial<Record<InstructionType, string[]>> = {
  text: ['equal', 'not equal', 'not empty', 'contains', 'starts with', 'ends with'],
  number: ['>', '>=', '<', '<=', 'between', 'not between', 'equal', 'not equal', 'not empty'],
  dropdown: ['equal', 'not equal'],
  checkbox: ['checked', 'unchecked'],
  file: ['not empty'],
}

export const getConditions = (type: InstructionType) => CONDITIONS_BY_TYPE[type] ?? ['equal', 'not equal', 'not empty']

export const needsValue = (condition = '') => !['empty', 'not empty', 'checked', 'unchecked'].includes(condition)

export const needsTwoValues = (condition = '') => condition.endsWith('between')
