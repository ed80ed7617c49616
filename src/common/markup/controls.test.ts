import { expect, test, vi } from 'vitest'
import { createListeners } from './controls'
import type { ExpressionEvaluator } from './ExpressionEvaluator'
import { Scope } from './Scope'
import type { MarkupElement } from './parseMarkup'

test('the second click of a double click counts only on the same element as the first', () => {
  const act = vi.fn()
  const scope = Scope.create({ record: {}, operations: {}, controllers: [], variables: {} })
  const [save, row] = ['save()', 'open()'].map((click) => {
    const element = { tag: 'button', bindings: { click } } as unknown as MarkupElement
    const button = document.createElement('button')
    button.onclick = createListeners(element, {}, { runAction: act } as unknown as ExpressionEvaluator, scope)
      .onClick as () => void
    return button
  })
  const press = (button: HTMLElement, detail: number) => button.dispatchEvent(new MouseEvent('click', { detail }))
  press(save!, 1)
  press(save!, 2)
  press(row!, 2)
  press(row!, 1)
  expect(act.mock.calls.map(([source]) => source)).toEqual(['save()', 'save()', 'open()'])
})
