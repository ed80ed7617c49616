import type { InstructionType } from '@/vantix/records/instruction'

// The service stores and judges these very words, so they are not translated.
const CONDITIONS: Partial<Record<InstructionType, string[]>> = {
  text: ['equal', 'not equal', 'not empty', 'contains', 'starts with', 'ends with'],
  number: ['>', '>=', '<', '<=', 'between', 'not between', 'equal', 'not equal', 'not empty'],
  dropdown: ['equal', 'not equal'],
  checkbox: ['checked', 'unchecked'],
  file: ['not empty'],
}

export const conditionsOf = (type: InstructionType) => CONDITIONS[type] ?? ['equal', 'not equal', 'not empty']

export const takesValue = (condition = '') => !['empty', 'not empty', 'checked', 'unchecked'].includes(condition)

export const takesRange = (condition = '') => condition.endsWith('between')
