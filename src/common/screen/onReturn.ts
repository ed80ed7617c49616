/** Looks again whenever the person takes up the phone, or comes back to this tab. In `start()`, within `this.onEnd`. */
export function onReturn(look: () => unknown): () => void {
  const listener = () => document.hidden || look()
  document.addEventListener('visibilitychange', listener)
  return () => document.removeEventListener('visibilitychange', listener)
}
