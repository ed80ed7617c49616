import { expect, test } from 'vitest'
import { getTopmostDialogProps, getShownMessages } from '@/common/testing/harness'
import { DocumentLines, removeLastDigit } from './DocumentLines'

function createLines() {
  const stock: Record<string, number> = { Bolt: 10, Nut: 5 }
  const lines = new DocumentLines<string, { Priority: string }>({
    getItems: () => Object.keys(stock),
    toChoice: (name) => ({ value: name, label: name }),
    initialValues: { Priority: 'normal' },
    checkQuantity({ item }, quantity) {
      const isTooLarge = (wanted: number) => wanted > stock[item]!
      return (
        isTooLarge(quantity) && {
          text: 'Too many',
          correctedQuantity: removeLastDigit(quantity, isTooLarge),
          messageType: 'warning',
        }
      )
    },
  })
  const getFirstFailure = () => lines.lineChecks.find(([failed]) => failed)?.slice(1)
  return { lines, stock, problem: getFirstFailure }
}

test('choosing an item that is already on another line empties the line', () => {
  const { lines } = createLines()
  lines.resetItemList([
    { item: 'Bolt', Quantity: 2 },
    { item: 'Nut', Quantity: 1, Priority: 'high' },
  ])
  lines.chooseItem(lines.rows[1]!, 'Bolt')
  expect(getTopmostDialogProps()?.lines).toEqual(['Bolt is already added.'])
  expect(lines.rows.map(({ key, ...line }) => line)).toEqual([
    { item: 'Bolt', Quantity: 2, Priority: 'normal' },
    { Priority: 'normal' },
  ])
})

test.each([
  [10, 10, []],
  [12, 1, ['warning: Too many']],
  [1234, undefined, ['warning: Too many']],
  [-1, 0, ['error: Negative value is not allowed.']],
])('a quantity of %i becomes %s', (typed, expected, messages) => {
  const { lines } = createLines()
  lines.chooseItem(lines.rows[0]!, 'Bolt')
  lines.updateAmount(lines.rows[0]!, typed)
  expect([lines.rows[0]!.Quantity, getShownMessages()]).toEqual([expected, messages])
})

test('a quantity that would be replaced by 0 is only refused when the field is left', () => {
  const { lines } = createLines()
  const [row] = lines.rows
  lines.setQuantityWhileTyping(row!, -7)
  lines.setQuantityWhileTyping(row!, -75)
  expect([row!.Quantity, getShownMessages()]).toEqual([-75, []])
  lines.updateAmount(row!, row!.Quantity)
  expect([row!.Quantity, getShownMessages()]).toEqual([0, ['error: Negative value is not allowed.']])
})

test('saving needs a quantity for each line, where a typed 0 is enough, but not the 0 of a refused quantity', () => {
  const { lines, problem } = createLines()
  lines.chooseItem(lines.rows[0]!, 'Bolt')
  lines.updateAmount(lines.rows[0]!, 8)
  const second = lines.addItemRow()
  lines.chooseItem(second, 'Nut')
  expect(problem()).toEqual(['Please enter a quantity.', 'Quantity-2'])
  lines.updateAmount(second, -1)
  expect([second.Quantity, problem()]).toEqual([0, ['Please enter a quantity.', 'Quantity-2']])
  lines.setQuantityWhileTyping(second, 0)
  expect(problem()).toBeUndefined()
})

test('saving needs an item and a quantity, and checks the limit again', () => {
  const { lines, stock, problem } = createLines()
  expect(problem()).toEqual(['Please select an item.', 'item-1'])
  lines.chooseItem(lines.rows[0]!, 'Bolt')
  expect(problem()).toEqual(['Please enter a quantity.', 'Quantity-1'])
  lines.updateAmount(lines.rows[0]!, 8)
  const second = lines.addItemRow()
  expect(problem()).toBeUndefined()
  lines.updateAmount(second, 1)
  expect(problem()).toEqual(['Please select an item.', 'item-2'])
  stock.Bolt = 7
  expect(problem()).toEqual(['Too many', 'Quantity-1'])
})
