// After the options of a select field have changed, a new choice can have the same position as the old one. WebKit then
// fires no `change` if the person uses the keyboard. So `input` and `change` are fired here after the key press, unless
// the browser has already fired `change`.

const valuesBeforeKeyPress = new Map<EventTarget | null, string>()

export function fireMissingSelectEvents(): void {
  addEventListener('keydown', ({ target }) => {
    if (!(target instanceof HTMLSelectElement)) return
    // If two keys are pressed before the timer below runs, the timer needs the value from before the first key.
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
