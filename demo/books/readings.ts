import { roundAmount } from '@/common/format/money'
import { createSampleUsers } from '../accounts/people'
import type { Site } from '../core/route'
import { dateInMonth } from '../core/sampleHelpers'
import { perSite } from '../core/perSite'
import { MONTH_OFFSETS } from './cycles'
import { isMetered, getUnits, type Unit } from './plans'

/** One reading of a meter. `grid` counts power from the grid, and `dg` counts power from the generator. */
export interface Reading {
  id: number
  unit_no: string
  /** The type of the meter, because a unit can have several meters. 0 is the default one. */
  METER_NO_TYPE: number
  date_time: string
  grid: number
  dg: number
  /** Only set for readings that were added when a meter was replaced. */
  tag?: string
  created_at?: string
}

function createSampleReadings({ id, flat_no }: Unit): Omit<Reading, 'id'>[] {
  let [grid, dg] = [4000 + id * 13, 100 + id]
  return [MONTH_OFFSETS[0]! - 1, ...MONTH_OFFSETS].map((monthOffset, n) => {
    grid = roundAmount(grid + 120.4 + ((id * 37 + n * 53) % 190))
    dg = roundAmount(dg + ((id + n * 7) % 12) * 1.5)
    return { unit_no: flat_no, METER_NO_TYPE: 0, date_time: `${dateInMonth(monthOffset)} 00:00:00`, grid, dg }
  })
}

/**
 * At first, each metered unit of the sample has one reading for the first day of each month. A unit that is added later
 * has none.
 */
export const getReadings = perSite((site): Reading[] =>
  getUnits(site, createSampleUsers())
    .filter(isMetered)
    .flatMap(createSampleReadings)
    .map((reading, n) => ({ id: n + 1, ...reading })),
)

export const findReadingOnDay = (site: Site, unit: Unit, day: string) =>
  getReadings(site).findLast(
    ({ unit_no, METER_NO_TYPE, date_time }) => unit_no === unit.flat_no && !METER_NO_TYPE && date_time.startsWith(day),
  )
