import type { Location, LocationRow } from '../records/location'

export interface LocationEntry extends LocationRow {
  children: LocationEntry[]
}

/**
 * Puts each location inside its parent. A location in `topRows` is never also listed as a child. Otherwise, two
 * locations that are each other's parent would contain each other endlessly.
 */
export function createLocationTree(topRows: LocationRow[], allLocations: Location[]): LocationEntry[] {
  const topUuids = new Set(topRows.map(({ location }) => location.uuid))
  const childrenByParent = new Map<string | undefined, Location[]>()
  for (const location of allLocations.filter(({ uuid }) => !topUuids.has(uuid))) {
    childrenByParent.set(location.parent, [...(childrenByParent.get(location.parent) ?? []), location])
  }
  const addChildLocations = (row: LocationRow): LocationEntry => ({
    ...row,
    children: (childrenByParent.get(row.location.uuid) ?? []).map((location) => addChildLocations({ location })),
  })
  return topRows.map(addChildLocations)
}

export const flattenEntries = (entries: LocationEntry[]): LocationEntry[] =>
  entries.flatMap((entry) => [entry, ...flattenEntries(entry.children)])
