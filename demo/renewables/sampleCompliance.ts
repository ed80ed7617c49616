import type { AnyRecord } from '../core/route'
import { DAY, dayFromToday, timestamp } from '../core/sampleHelpers'
import type { Graph } from '../maintenance/graph'
import { LAKEVIEW_UUID } from '../maintenance/sites'
import { getStatusForDueDay } from './rules'

const LEAD_TIME = '-1440'

/** There is one compliance item for each of the `years`. All but the latest are completed. */
const MASTER_SAMPLES: [name: string, daysLeft: number, years: number, category?: string, asset?: string][] = [
  ['Drinking water test', 300, 1],
  ['Consent to run the treatment plant', -9, 2, 'Environment', 'Sewage treatment plant'],
  ['Generator emission test', 170, 3, 'Environment', 'Diesel generator'],
  ['Lift licence', 45, 3, 'Lifts', 'Lift A'],
  ['Fire safety certificate', 18, 3, 'Fire', 'Fire pump'],
]

const FIRE_CHECKS = [
  { key: 'Hydrants hold pressure', value: 'YES' },
  { key: 'Extinguishers are refilled', value: 'YES' },
  { key: 'Exits are clear', value: 'NO' },
  { key: 'Refuge floors are marked', value: '' },
]

export function addCompliances(graph: Graph): void {
  for (const [Name, daysLeft, years, Category, Asset] of MASTER_SAMPLES) {
    const commonFields = {
      Name,
      category_uuid: Category && graph.getByName('COMPLIANCE_CATEGORY', Category).uuid,
      asset_uuid: Asset && graph.getByName('ASSET', Asset).uuid,
      created_by: 1,
    }
    const created_at = timestamp((daysLeft - years * 365) * DAY)
    const master = graph.add('MASTER_COMPLIANCE', LAKEVIEW_UUID, {
      ...commonFields,
      active: true,
      _auto_status_open: LEAD_TIME,
      created_at,
    })
    for (let yearsAgo = years - 1; yearsAgo >= 0; yearsAgo--) {
      const item = createItem(daysLeft - yearsAgo * 365, yearsAgo > 0)
      graph.add('COMPLIANCE', LAKEVIEW_UUID, {
        ...commonFields,
        ...item,
        Category,
        Asset,
        master_compliance_uuid: master.uuid,
      })
    }
  }
  const cmp_uuid = graph.getByName('COMPLIANCE', 'Fire safety certificate').uuid
  graph.add('COMPLIANCE_ATTRIBUTE', LAKEVIEW_UUID, { cmp_uuid, attribute: JSON.stringify(FIRE_CHECKS) })
}

const createItem = (days: number, isDone: boolean): AnyRecord => ({
  from_date: dayFromToday(days - 364),
  'Due Date': dayFromToday(days),
  Status: isDone ? 'COMPLETED' : getStatusForDueDay(dayFromToday(days), LEAD_TIME),
  created_at: timestamp((days - 365) * DAY),
})
