// The lists that show assets with their children reload when a viewer, which may lie in a dialog, changes a family.
const followers = new Set<() => unknown>()

/** Answers the function that stops following. */
export function followFamilies(follow: () => unknown): () => void {
  followers.add(follow)
  return () => followers.delete(follow)
}

/** A child was linked, unlinked or deleted. */
export const announceFamilyChange = () => followers.forEach((follow) => follow())
