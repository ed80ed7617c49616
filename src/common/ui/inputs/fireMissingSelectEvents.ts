// If a choice is made in a select with the keyboard, WebKit sometimes fires no `change`. It compares only the position
// of the choice with the position that it reported last, even if the list was rendered again in between. So `input` and
// `change` are fired here after the key press, unless the browser has already fired `change`.

/** For each select, the value before the latest key presses. It is deleted when the change has been reported. */
const valuesBeforeKeyPress = new Map<EventTarget | null, string>()

export function fireMissingSelectEvents(): void {
  addEventListener('keydown', ({ target }) => {
    if (!(target instanceof HTMLSelectElement)) return
    // If the next key is pressed before the timer below has run, the value from before the first key press is kept.
    if (!valuesBeforeKeyPress.has(target)) valuesBeforeKeyPress.set(target, target.value)
    setTimeout(() => {
      const previousValue = valuesBeforeKeyPress.get(target)
      valuesBeforeKeyPress.delete(target)
      if (previousValue === undefined || previousValue === target.value) return
      for (const type of ['input', 'change']) target.dispatchEvent(new Event(type, { bubbles: true }))
    })
  })
  addEventListener('change', ({ target }) => valuesBeforeKeyPress.delete(target), { capture: true })
}
