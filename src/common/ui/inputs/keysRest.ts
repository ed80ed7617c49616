// Whoever types into nothing has not seen what has the focus: a message that has just come, or the button behind a form
// that is still on its way. So the first letter takes the focus off it, and Tab, Enter and the blank do nothing until the
// keys have rested. A form takes the focus only then, too: in the middle of a word, half an entry would be stored.
import { inFront } from '@/common/toast/inFront'
import { beginsWord, takesText } from './strayKeys'

const REST = 2000

/** While keys go nowhere: those who wait until they rest. */
let waiting: (() => void)[] | undefined
let resting: ReturnType<typeof setTimeout>
let lastKey = ''
/** What the focus was taken off. */
let left: HTMLElement | undefined
/** Where the focus began in each dialog. */
const beginnings = new WeakMap<Element, HTMLElement>()

addEventListener(
  'keydown',
  (event) => {
    if (takesText(event) || event.key === 'Escape') return keysArrive()
    if (!waiting && !beginsWord(event)) return
    // Whoever presses Enter on a message again and again wants to close it. Tab leads through fields that are left empty.
    if (!waiting || event.key !== lastKey || event.key === 'Tab') {
      clearTimeout(resting)
      resting = setTimeout(giveFocusBack, REST)
    }
    waiting ??= []
    lastKey = event.key
    if (beginsWord(event)) takeFocusOff(document.activeElement as HTMLElement)
    if (!['Tab', 'Enter', ' '].includes(event.key)) return
    event.preventDefault()
    event.stopPropagation()
  },
  { capture: true },
)

addEventListener('click', keysArrive, { capture: true })

addEventListener('focusin', ({ target }) => {
  const dialog = (target as Element).closest('dialog')
  if (dialog && !beginnings.has(dialog)) beginnings.set(dialog, target as HTMLElement)
})

function takeFocusOff(control: HTMLElement): void {
  if (control === document.body) return
  left = control
  control.blur()
}

/** In a dialog to where it began, never to a button that Tab had reached unread. */
function giveFocusBack(): void {
  const control = beginnings.get(inFront()) ?? left
  if (document.activeElement === document.body) control?.focus({ preventScroll: true })
  keysArrive()
}

/** What is typed from now on is meant for what has the focus. */
export function keysArrive(): void {
  clearTimeout(resting)
  waiting?.forEach((goOn) => goOn())
  waiting = left = undefined
}

/** Resolves once what is typed is meant for what has the focus. */
export const keysRest = () => new Promise<void>((goOn) => (waiting ? waiting.push(goOn) : goOn()))
