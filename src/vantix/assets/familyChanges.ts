// A viewer can change the parent or the children of an asset. Lists that show assets with their children listen here,
// and reload then.
const listeners = new Set<() => unknown>()

/** Returns a function that removes the listener. */
export function onAssetFamilyChange(listener: () => unknown): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

/** Call this after a child asset was linked, unlinked or deleted. */
export const notifyAssetFamilyListeners = () => listeners.forEach((listener) => listener())
