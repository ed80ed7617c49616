import { roundAmount } from '@/common/format/money'
import { sampleUsers } from '../accounts/people'
import type { Site } from '../core/route'
import { dateInMonth } from '../core/sample'
import { perSite } from '../core/share'
import { MONTHS } from './cycles'
import { isMetered, unitsOf, type Unit } from './plans'

/** What a meter's two registers showed: the grid's and the generator's. */
export interface Reading {
  id: number
  unit_no: string
  /** Which of the unit's meters; 0 is its default one. */
  METER_NO_TYPE: number
  date_time: string
  grid: number
  dg: number
  /** Marks a reading that a meter change wrote. */
  tag?: string
  created_at?: string
}

function sampleReadings({ id, flat_no }: Unit): Omit<Reading, 'id'>[] {
  let [grid, dg] = [4000 + id * 13, 100 + id]
  return [MONTHS[0]! - 1, ...MONTHS].map((month, n) => {
    grid = roundAmount(grid + 120.4 + ((id * 37 + n * 53) % 190))
    dg = roundAmount(dg + ((id + n * 7) % 12) * 1.5)
    return { unit_no: flat_no, METER_NO_TYPE: 0, date_time: `${dateInMonth(month)} 00:00:00`, grid, dg }
  })
}

/** Each metered unit is read on the first of the month. A unit that a visitor has added or mapped has no such past. */
export const readingsOf = perSite((site): Reading[] =>
  unitsOf(site, sampleUsers())
    .filter(isMetered)
    .flatMap(sampleReadings)
    .map((reading, n) => ({ id: n + 1, ...reading })),
)

export const readingOn = (site: Site, unit: Unit, day: string) =>
  readingsOf(site).findLast(
    ({ unit_no, METER_NO_TYPE, date_time }) => unit_no === unit.flat_no && !METER_NO_TYPE && date_time.startsWith(day),
  )
