import type { Location, LocationRow } from '../records/location'

export interface LocationEntry extends LocationRow {
  within: LocationEntry[]
}

/**
 * Puts below each listed location those that lie in it and are not listed themselves.
 * No location is placed twice, so parents that name each other cannot make it endless.
 */
export function locationTree(listed: LocationRow[], all: Location[]): LocationEntry[] {
  const isListed = new Set(listed.map(({ location }) => location.uuid))
  const byParent = new Map<string | undefined, Location[]>()
  for (const location of all.filter(({ uuid }) => !isListed.has(uuid))) {
    byParent.set(location.parent, [...(byParent.get(location.parent) ?? []), location])
  }
  const entryOf = (row: LocationRow): LocationEntry => ({
    ...row,
    within: (byParent.get(row.location.uuid) ?? []).map((location) => entryOf({ location })),
  })
  return listed.map(entryOf)
}

export const everyEntry = (entries: LocationEntry[]): LocationEntry[] =>
  entries.flatMap((entry) => [entry, ...everyEntry(entry.within)])
