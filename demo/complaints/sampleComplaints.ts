// The sample site's complaints of the last months, with their comments.
import type { Complaint, ComplaintComment } from '@/common/complaints/complaintRecord'
import type { SiteId } from '@/common/session/sessionRecord'
import { getSocietyCode, LAKEVIEW, createSampleUsers, TOWERS } from '../accounts/people'
import { HOUR, nthInCycle, timestamp, times } from '../core/sampleHelpers'
import { getSamplePhotoPath } from '../files/routes'
import { SUB_NATURES, NATURE_BY_STAFF_ID } from './lookUps'

declare module '../core/route' {
  interface Site {
    helpDesk: ReturnType<typeof createSampleHelpDesk>
  }
}

type StoredComment = Omit<ComplaintComment, 'name'> & { comp_id: number }

const [MANAGER, TECHNICIAN] = [1, 3]
const COMPLAINT_COUNT = 84

const CASES: [subNature: string, description: string, remedy: string, commonArea?: number][] = [
  ['Leaking tap', 'The kitchen tap drips all night.', 'Replaced the washer.'],
  ['No power', 'No power in the bedrooms since this morning.', 'Replaced a burnt fuse.'],
  ['Cleaning', 'The changing rooms have not been cleaned.', 'Cleaned, and added to the daily round.', 122],
  ['Door', 'The balcony door does not shut.', 'Planed the door and oiled the hinges.'],
  ['Blocked drain', 'Water stands in the shower and drains very slowly.', 'Cleared the trap.'],
  ['Lights', 'Three lights are out near the ramp.', 'Fitted new tubes.', 123],
  ['Noise', 'The lift grinds between the third and the fourth floor.', 'Greased the guide rails.'],
  ['Low pressure', 'Hardly any water in the guest bathroom.', 'Descaled the inlet.'],
  ['Switch or socket', 'The socket beside the fridge sparks.', 'Fitted a new socket.'],
  ['Pests', 'There is a wasp nest above the play area.', 'Had the nest removed.', 125],
  ['Window', 'The latch of the living room window is broken.', 'Fitted a new latch.'],
  ['Leaking tap', 'The wash basin leaks onto the floor.', 'Sealed the joint.', 121],
  ['Not working', 'The service lift stays on the ground floor.', 'Reset the door sensor.'],
]

const RECENT_STATUSES = [
  'Open',
  'Open',
  'WIP',
  'Open',
  'Closed',
  'Open',
  'Hold',
  'Open',
  'WIP',
  'Reopen',
  'Awaiting Parts',
]
const OLDER_STATUSES = ['Closed', 'Closed', 'Resolved', 'Closed', 'Closed', 'Cancel', 'Closed']

export const formatComplaintNumber = (societyId: SiteId, id: number) => `${getSocietyCode(societyId)}-${1000 + id}`

/** The age of the nth newest complaint. Recent complaints are hours apart, and the oldest is four months old. */
const getAge = (n: number) => (1 + n * 2 + n * n * 0.4) * HOUR

function chooseStaff(nature: number, n: number): number {
  const staffIds = Object.keys(NATURE_BY_STAFF_ID).map(Number)
  if (nature === NATURE_BY_STAFF_ID[TECHNICIAN]) return n % 2 && n > 20 ? 11 : TECHNICIAN
  return nthInCycle(
    staffIds.filter((id) => NATURE_BY_STAFF_ID[id] === nature),
    n,
  )
}

function createComplaint(n: number, owners: { id: number; flat_no?: string | null }[]): Complaint {
  const [sub_category, description, remedy, commonArea] = nthInCycle(CASES, n)
  const { id: sub_category_id, complaint_category_id } = SUB_NATURES.find(({ name }) => name === sub_category)!
  const status = n < 33 ? nthInCycle(RECENT_STATUSES, n) : nthInCycle(OLDER_STATUSES, n)
  const owner = n % 7 === 1 ? owners[0]! : nthInCycle(owners, 5 + n * 37)
  const staff_id =
    status === 'Open' && complaint_category_id !== NATURE_BY_STAFF_ID[TECHNICIAN] && n < 15
      ? null
      : chooseStaff(complaint_category_id, n)
  const isDone = status === 'Closed' || status === 'Resolved'
  return {
    id: COMPLAINT_COUNT - n,
    com_no: formatComplaintNumber(LAKEVIEW, COMPLAINT_COUNT - n),
    status,
    complaint_type: complaint_category_id,
    sub_category,
    sub_category_id,
    description,
    severity: nthInCycle(['Normal', 'High', 'Normal', 'Low', 'Normal', 'Normal', 'Urgent', 'Normal'], n),
    flat_no: commonArea ? null : owner.flat_no,
    constant_society_id: commonArea ?? null,
    staff_id,
    ask_otp: staff_id === TECHNICIAN && [7, 13].includes(n) ? 1 : 0,
    sla: 3,
    remarks: isDone ? remedy : status === 'Hold' ? 'The resident is away until next week.' : null,
    amount: isDone && n % 3 === 0 ? `${150 + (n % 4) * 100}.00` : '0.00',
    tax: '0.00',
    spent_time: isDone ? '1.50' : null,
    rating: isDone && n > 20 && n % 4 ? nthInCycle([5, 4, 5, 3, 4], n) : null,
    img_src: n % 4 ? null : getSamplePhotoPath(sub_category),
    created_at: timestamp(-getAge(n)),
    updated_at: timestamp(-getAge(n) * (n < 16 ? 0.01 : 0.9)),
    created_by: commonArea ? MANAGER : owner.id,
    updated_by: staff_id ?? MANAGER,
  }
}

/** Replaces the details of a complaint that was logged by phone: most are missing, and the creator's id is a text. */
const MISSING_DETAILS = {
  sub_category: null,
  sub_category_id: null,
  description: null,
  severity: null,
  sla: null,
  remarks: null,
  amount: null,
  tax: undefined,
  spent_time: null,
  img_src: null,
  updated_at: null,
  updated_by: null,
  created_by: String(MANAGER),
}

function createComments({ id, staff_id, created_by, sub_category }: Complaint): Omit<StoredComment, 'id'>[] {
  if (!staff_id || id % 3 === 1) return []
  const commentAt = (agePart: number) => ({
    comp_id: id,
    created_at: timestamp(-getAge(COMPLAINT_COUNT - id) * agePart),
  })
  return [
    { ...commentAt(0.98), created_by: Number(created_by), remarks: 'Could someone come before noon?' },
    {
      ...commentAt(0.95),
      created_by: staff_id,
      remarks: 'I have had a look.',
      img_src: getSamplePhotoPath(sub_category!),
    },
  ].slice(0, id % 3 ? 1 : 2)
}

export function createSampleHelpDesk() {
  const owners = createSampleUsers().filter(({ role, flat_no }) => role === 'resident' && TOWERS.includes(flat_no![0]!))
  /** The newest first. */
  const complaints = times(COMPLAINT_COUNT, (n) => createComplaint(n, owners))
  /** Within a complaint, the oldest comment comes first. */
  const comments: StoredComment[] = complaints.flatMap(createComments).map((comment, n) => ({ id: n + 1, ...comment }))
  for (const n of [9, 37, 58]) Object.assign(complaints[n]!, MISSING_DETAILS)
  return { complaints, comments }
}
