/**
 * Calls `callback` whenever the person returns to this tab or unlocks the phone. Returns a function that ends this. In
 * a controller's `start()`: `this.onEnd(onPageVisible(callback))`.
 */
export function onPageVisible(callback: () => unknown): () => void {
  const listener = () => document.hidden || callback()
  document.addEventListener('visibilitychange', listener)
  return () => document.removeEventListener('visibilitychange', listener)
}
