import { expect, test, vi } from 'vitest'
import { listenersOf } from './controls'
import type { Runner } from './Runner'
import { Scope } from './Scope'
import type { MarkupElement } from './tree'

test('the second half of a double click presses only what the first has pressed', () => {
  const act = vi.fn()
  const scope = Scope.over({ record: {}, operations: {}, controllers: [], spare: {} })
  const [save, row] = ['save()', 'open()'].map((click) => {
    const element = { tag: 'button', bindings: { click } } as unknown as MarkupElement
    const button = document.createElement('button')
    button.onclick = listenersOf(element, {}, { act } as unknown as Runner, scope).onClick as () => void
    return button
  })
  const press = (button: HTMLElement, detail: number) => button.dispatchEvent(new MouseEvent('click', { detail }))
  press(save!, 1)
  press(save!, 2)
  press(row!, 2)
  press(row!, 1)
  expect(act.mock.calls.map(([source]) => source)).toEqual(['save()', 'save()', 'open()'])
})
