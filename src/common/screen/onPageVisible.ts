/**
 * Calls `callback` whenever the person returns to this tab or unlocks the phone. Use it in `start()`, within
 * `this.onEnd`.
 */
export function onPageVisible(callback: () => unknown): () => void {
  const listener = () => document.hidden || callback()
  document.addEventListener('visibilitychange', listener)
  return () => document.removeEventListener('visibilitychange', listener)
}
