// When a person chooses an option with the keyboard, WebKit fires no `change` if the last reported option had the same
// position in the list. The list may have changed since, so that another option is now at this position. So `input` and
// `change` are fired here after the key press, unless the browser has already fired `change`.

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
