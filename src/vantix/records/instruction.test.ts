import { expect, test } from 'vitest'
import { isOpen, type Instruction, type InstructionType } from './instruction'

test.each<[InstructionType, open: Instruction['result'][], done: Instruction['result'][]]>([
  ['checkbox', [undefined, '0', ' 0 '], ['1']],
  ['number', ['', 'ten'], [0, '0', '4.5']],
  ['text', [null, '  '], ['0', 0]],
  ['document', [false, 0, ' '], ['/a.pdf']],
])('a %s instruction is open until it has a valid answer', (type, open, done) => {
  expect([...open, ...done].filter((result) => isOpen({ type, result }))).toEqual(open)
})
