import type { Location, LocationRow } from '../records/location'

export interface LocationEntry extends LocationRow {
  children: LocationEntry[]
}

/**
 * Puts below each listed location those that lie in it and are not listed themselves.
 * No location is placed twice, so parents that name each other cannot make it endless.
 */
export function createLocationTree(topRows: LocationRow[], allLocations: Location[]): LocationEntry[] {
  const topUuids = new Set(topRows.map(({ location }) => location.uuid))
  const childrenByParent = new Map<string | undefined, Location[]>()
  for (const location of allLocations.filter(({ uuid }) => !topUuids.has(uuid))) {
    childrenByParent.set(location.parent, [...(childrenByParent.get(location.parent) ?? []), location])
  }
  const toEntry = (row: LocationRow): LocationEntry => ({
    ...row,
    children: (childrenByParent.get(row.location.uuid) ?? []).map((location) => toEntry({ location })),
  })
  return topRows.map(toEntry)
}

export const flattenEntries = (entries: LocationEntry[]): LocationEntry[] =>
  entries.flatMap((entry) => [entry, ...flattenEntries(entry.children)])
