// Functions that reload the open lists of assets. They run after a screen has changed an asset's parent or children.
const listeners = new Set<() => unknown>()

export function onAssetRelationChange(listener: () => unknown): () => void {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

/** Call this after a child asset was linked, unlinked or deleted. */
export const notifyAssetRelationListeners = () => listeners.forEach((listener) => listener())
