export interface Unit {
  flat_no?: string | null
  /** Shown in place of the number. */
  displayUnitText?: string
}

export interface UnitChoice {
  cluster?: string
  tower?: string
  /** A unit's number. */
  unit?: string
}

/** Towers belong to a cluster, and units to a tower, by how their names begin. */
export const isWithin = (name: string, outer = '') => name.startsWith(outer)

/** The narrowest thing chosen, which is what reports and exports send. Empty for all units. */
export const unitLike = ({ cluster, tower, unit }: UnitChoice) => unit || tower || cluster || ''

/** Drops a tower or a unit that lies outside what is chosen above it. */
export function consistent({ cluster, tower, unit }: UnitChoice): UnitChoice {
  const keptTower = tower && isWithin(tower, cluster) ? tower : undefined
  return { cluster, tower: keptTower, unit: unit && isWithin(unit, keptTower ?? cluster) ? unit : undefined }
}
