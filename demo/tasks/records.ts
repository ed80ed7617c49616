// The schedules and tasks of a society. The reminders of the settings are schedules of the category REMINDER.
import type { AnyRecord, Site } from '../core/route'
import { DAY, dayFromToday, HOUR, nthInCycle, timestamp, times } from '../core/sampleHelpers'
import { perSite, lakeviewOnly } from '../core/perSite'

export type RecordWithId = AnyRecord & { id: number }

/**
 * Schedules and checklist fields are joined through this form id.
 */
export const CHECKLIST_FORM = 900

const REMINDERS: RecordWithId[] = [
  {
    id: 1,
    name: 'Insurance renewal',
    before: '30',
    start_date: dayFromToday(45),
    notifications: '{"emails":["admin@demo.example"],"phone_nos":"","esc_emails":["master@demo.example"]}',
    data: { vendor: 'Harbour Assurance', planned_completion_date: dayFromToday(75) },
  },
  {
    id: 2,
    name: 'Lift licence',
    before: null,
    notifications: null,
    data: { planned_completion_date: dayFromToday(140) },
  },
]

/**
 * The position sets the schedule's id, from 3 to 7, and the sample tasks refer to those ids. A new
 * row belongs at the end. A null frequency makes the schedule unplanned.
 */
const SAMPLE_TASKS = [
  ['Clean the pump strainers', 'W', 'Plumbing', 'Booster pump set'],
  ['Test the generator on load', 'M', 'Electrical', 'Diesel generator'],
  ['Grease the lift rails', 'Q', 'Mechanical', 'Lift A'],
  ['Check the fire extinguishers', 'M', 'Safety'],
  ['Mend the gate motor', null, 'Electrical', 'Boom barrier'],
] as const

/** The asset's fields that a schedule contains. */
export function getScheduleAsset(id: unknown, { graph }: Site) {
  // Ids are compared as text, so 5 and '5' find the same asset. A schedule without an asset gets
  // null.
  const asset = graph.findAll('ASSET').find(({ _ID }) => String(_ID) === String(id))
  return asset ? { name: asset.Name, location: graph.get('LOCATION', asset.location)?.Name } : null
}

/**
 * The assets are looked up by name, so they must be in the site's graph before the schedules are
 * first built. The second `map` adds the asset's fields once `asset_id` is known.
 */
const createPlannedSchedules = (site: Site): RecordWithId[] =>
  SAMPLE_TASKS.map(([name, frequency, category, asset], n) => ({
    id: 3 + n,
    name,
    frequency,
    category,
    type: frequency ? 'PLANNED' : 'UNPLANNED',
    recurring: frequency && '1',
    asset_id: asset ? site.graph.getByName('ASSET', asset)._ID : null,
    description: n % 2 ? null : 'Note the readings before and after.',
    start_date: dayFromToday(frequency ? -42 - n : -2),
    before: n % 2 ? '2' : null,
    active: 1,
    status: n < 2 ? 'ESCALATE' : null,
    Priority: nthInCycle(['LOW', 'HIGH', 'MEDIUM'], n),
    assign_to: 11 + (n % 2),
    form_id: n < 2 ? CHECKLIST_FORM : null,
    notifications: '{"emails":["admin@demo.example"],"phone_nos":["9000000001"],"esc_emails":"","esc_phone_nos":""}',
    data: { vendor: n % 2 ? 'Bright Power' : '' },
    created_at: timestamp((n - 50) * DAY),
  })).map((schedule) => ({ ...schedule, asset: getScheduleAsset(schedule.asset_id, site) }))

/**
 * Reminders have ids 1 and 2 and the planned schedules follow from 3, so ids stay unique in the
 * joint list. The reminders are cloned because a plain spread would share their nested `data` with
 * the constant.
 */
export const schedules = lakeviewOnly((site): RecordWithId[] => [
  ...structuredClone(REMINDERS).map((reminder) => ({ ...reminder, category: 'REMINDER' })),
  ...createPlannedSchedules(site),
])

export const tasks = lakeviewOnly((): RecordWithId[] => {
  // Each pair is a schedule's id and a day relative to today. Schedule 3 has seven weekly tasks,
  // from today back to day -42, which is its start date. The oldest tasks of schedules 4 and 5
  // also fall on their start dates, -43 and -44.
  const taskDays = [...times(7, (n) => [3, -7 * n]), [4, -12], [4, -43], [5, -44], [6, -15], [7, -2]] as [
    number,
    number,
  ][]
  // The twelve tasks get the ids 101 to 112. The cost is text and present on every third task, and
  // both timestamps fall before the start of the offset day's current hour count: five hours and
  // one hour earlier.
  return taskDays.map(([task_master_id, days], n) => ({
    id: 101 + n,
    task_master_id,
    date: dayFromToday(days),
    status: nthInCycle(['OPEN', 'DONE', 'PENDING', 'OPEN', 'DONE'], n),
    cost: n % 3 ? null : '450.00',
    data: null,
    created_at: timestamp(days * DAY - 5 * HOUR),
    updated_at: timestamp(days * DAY - HOUR),
  }))
})

/**
 * Task 101 is the one dated today.
 */
export const comments = lakeviewOnly((): RecordWithId[] => [
  { id: 1, task_id: 101, created_by: 'Ravi Kumar', updated_at: timestamp(-HOUR), remark: 'The spare mesh has come.' },
])

/**
 * Schedules name their category by text, not by these ids.
 */
export const categories = perSite((): RecordWithId[] =>
  ['Electrical', 'Mechanical', 'Plumbing', 'Safety'].map((name, n) => ({ id: n + 1, name })),
)

export const vendors = perSite((): RecordWithId[] =>
  ['Bright Power', 'Skyrise Elevators'].map((name, n) => ({ id: n + 1, name })),
)

/**
 * The fields get the ids 901 to 903. The choices of a multiple field are JSON text.
 */
export const CHECKLIST_FIELDS = [
  { name: 'Isolated', col_name: 'isolated', type: 'Toggle' },
  { name: 'Condition', col_name: 'condition', type: 'Multiple', option: '["Good","Worn","Broken"]' },
  { name: 'Running hours', col_name: 'running_hours', type: 'Number' },
].map((field, n) => ({ ...field, id: 901 + n, form_id: CHECKLIST_FORM }))
