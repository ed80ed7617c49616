// A form that stays open begins again at its first field. What was typed while it was being saved is typed there then: of
// a "B-104" that was begun too early, only the "104" would arrive, and find another unit.
import { nextTick } from 'vue'
import { moveOn, stopsIn } from './enterKey'

let early: KeyboardEvent[] = []

addEventListener('keydown', hold, { capture: true })
// The person goes on elsewhere.
addEventListener('focusin', ({ target }) => (target as Element).matches('input, select, textarea') && (early = []))

/** The form is inert meanwhile. What has the focus is its button, or nothing. */
const isBeingSaved = (target: Element) =>
  target === document.body
    ? document.querySelector('form[inert]')
    : target.matches('button') && target.closest('form')?.querySelector('[inert]')

const isLetter = ({ key }: KeyboardEvent) => key.length === 1

function hold(event: KeyboardEvent): void {
  const isShortcut = (event.ctrlKey || event.metaKey || event.altKey) && event.key !== 'Enter'
  if (isShortcut || !(isLetter(event) || early.length) || !isBeingSaved(event.target as Element)) return
  event.preventDefault()
  event.stopPropagation()
  early.push(event)
}

export async function beginAgain(form: HTMLElement | null): Promise<void> {
  await nextTick()
  if (!form) return
  const keys = early
  stopsIn(form)[0]?.focus()
  let word = ''
  for (const [at, event] of keys.entries()) {
    word = isLetter(event) ? word + event.key : ''
    pressAgain(event, word)
    await nextTick()
    // The next entry is being saved as well.
    if (event.ctrlKey) return void (early = keys.slice(at + 1))
  }
}

/** No browser lets a page press keys, so each is done by hand. */
function pressAgain(event: KeyboardEvent, word: string): void {
  const field = document.activeElement as HTMLElement
  if (field instanceof HTMLSelectElement && word) {
    const wanted = [...field.options].find(({ text }) => text.toLowerCase().startsWith(word.toLowerCase()))
    if (wanted) field.value = wanted.value
    field.dispatchEvent(new Event('change', { bubbles: true }))
  } else if (word) document.execCommand('insertText', false, event.key)
  else if (event.key === 'Backspace') document.execCommand('delete')
  else if (event.key === 'Tab') moveOn(field)
  else field.dispatchEvent(new KeyboardEvent('keydown', event))
}
