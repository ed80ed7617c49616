// While a person is typing, a message may appear or a form may still be loading. The focus is then on a button, and
// Enter or Space would press it by mistake. So the first letter removes the focus from the button, and Tab, Enter and
// Space do nothing until there has been a pause in typing.
// A new form gets the focus only after the pause, because otherwise it would receive the second half of a word.
import { getTopmostDialogOrPage } from '@/common/toast/topmostDialog'
import { isNonSpaceCharacterKey, isTypedIntoField } from './unseenKeys'

const PAUSE_MS = 2000

/**
 * The longest time after the last letter for which Tab, Enter and Space are blocked. Pressing Enter again and again
 * doesn't extend this time, because the person may want to close a message.
 */
const MAX_WAIT_MS = 4000

/** The callbacks to run after the pause in typing. Only defined while Tab, Enter and Space are blocked. */
let waitingCallbacks: (() => void)[] | undefined
let typingPauseTimer: ReturnType<typeof setTimeout>
let lastLetterTime = 0
/** The control that had the focus until `removeAndRememberFocus` was called. */
let lastFocusedControl: HTMLElement | undefined
/** For each message, the control in it that got the focus first. */
const initiallyFocusedControls = new WeakMap<Element, Element | null>()

addEventListener(
  'keydown',
  (event) => {
    if (isTypedIntoField(event) || event.key === 'Escape') return stopWaitingForTypingPause()
    const startsWord = isNonSpaceCharacterKey(event)
    if (!waitingCallbacks && !startsWord) return
    waitingCallbacks ??= []
    if (startsWord) {
      lastLetterTime = event.timeStamp
      removeAndRememberFocus(document.activeElement as HTMLElement)
    }
    clearTimeout(typingPauseTimer)
    typingPauseTimer = setTimeout(restoreFocus, Math.min(PAUSE_MS, lastLetterTime + MAX_WAIT_MS - event.timeStamp))
    if (!['Tab', 'Enter', ' '].includes(event.key)) return
    event.preventDefault()
    event.stopPropagation()
  },
  { capture: true },
)

addEventListener('click', stopWaitingForTypingPause, { capture: true })

/** Stores which control got the focus first in a message dialog. Call this just after the dialog has opened. */
export const rememberInitialFocus = () =>
  void initiallyFocusedControls.set(getTopmostDialogOrPage(), document.activeElement)

function removeAndRememberFocus(control: HTMLElement): void {
  if (control === document.body) return
  lastFocusedControl = control
  control.blur()
}

/**
 * Sets the focus again when the person has stopped typing. In a message dialog, the focus returns to the control that
 * had it at first, because Tab may have reached another button before the person had read the message.
 */
function restoreFocus(): void {
  const control = (initiallyFocusedControls.get(getTopmostDialogOrPage()) as HTMLElement) ?? lastFocusedControl
  if (document.activeElement === document.body) control?.focus({ preventScroll: true })
  stopWaitingForTypingPause()
}

/** Stops blocking Tab, Enter and Space, and runs the callbacks that have waited for this. */
export function stopWaitingForTypingPause(): void {
  clearTimeout(typingPauseTimer)
  waitingCallbacks?.forEach((callback) => callback())
  waitingCallbacks = lastFocusedControl = undefined
}

/** Resolves when Tab, Enter and Space are no longer blocked, or at once if they are not blocked now. */
export const waitForTypingPause = () =>
  new Promise<void>((resolve) => (waitingCallbacks ? waitingCallbacks.push(resolve) : resolve()))
