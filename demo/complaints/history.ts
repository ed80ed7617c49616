// The sample site's complaints of the last months, with their comments.
import type { Complaint, ComplaintComment } from '@/common/complaints/complaintRecord'
import type { SiteId } from '@/common/session/sessionRecord'
import { codeOf, LAKEVIEW, sampleUsers, TOWERS } from '../accounts/people'
import { HOUR, nthInCycle, timestamp, times } from '../core/sample'
import { samplePhoto } from '../files/routes'
import { SUB_NATURES, TRADES } from './lookUps'

declare module '../core/route' {
  interface Site {
    helpDesk: ReturnType<typeof sampleHelpDesk>
  }
}

type StoredComment = Omit<ComplaintComment, 'name'> & { comp_id: number }

const [MANAGER, TECHNICIAN] = [1, 3]
const COUNT = 84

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

const RECENT = ['Open', 'Open', 'WIP', 'Open', 'Closed', 'Open', 'Hold', 'Open', 'WIP', 'Reopen', 'Awaiting Parts']
const OLDER = ['Closed', 'Closed', 'Resolved', 'Closed', 'Closed', 'Cancel', 'Closed']

export const complaintNumber = (societyId: SiteId, id: number) => `${codeOf(societyId)}-${1000 + id}`

/** How long ago the nth newest was logged: several a day of late, and the oldest some four months back. */
const ageOf = (n: number) => (1 + n * 2 + n * n * 0.4) * HOUR

function staffFor(nature: number, n: number): number {
  const able = Object.keys(TRADES).map(Number)
  if (nature === TRADES[TECHNICIAN]) return n % 2 && n > 20 ? 11 : TECHNICIAN
  return nthInCycle(
    able.filter((id) => TRADES[id] === nature),
    n,
  )
}

function sampleComplaint(n: number, owners: { id: number; flat_no?: string | null }[]): Complaint {
  const [sub_category, description, remedy, commonArea] = nthInCycle(CASES, n)
  const { id: sub_category_id, complaint_category_id } = SUB_NATURES.find(({ name }) => name === sub_category)!
  const status = n < 33 ? nthInCycle(RECENT, n) : nthInCycle(OLDER, n)
  const owner = n % 7 === 1 ? owners[0]! : nthInCycle(owners, 5 + n * 37)
  const staff_id =
    status === 'Open' && complaint_category_id !== TRADES[TECHNICIAN] && n < 15
      ? null
      : staffFor(complaint_category_id, n)
  const isDone = status === 'Closed' || status === 'Resolved'
  return {
    id: COUNT - n,
    com_no: complaintNumber(LAKEVIEW, COUNT - n),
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
    img_src: n % 4 ? null : samplePhoto(sub_category),
    created_at: timestamp(-ageOf(n)),
    updated_at: timestamp(-ageOf(n) * (n < 16 ? 0.01 : 0.9)),
    created_by: commonArea ? MANAGER : owner.id,
    updated_by: staff_id ?? MANAGER,
  }
}

/** As one logged by phone: most details are missing, and numbers are texts. */
const SPARSE = {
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

function thread({ id, staff_id, created_by, sub_category }: Complaint): Omit<StoredComment, 'id'>[] {
  if (!staff_id || id % 3 === 1) return []
  const after = (part: number) => ({ comp_id: id, created_at: timestamp(-ageOf(COUNT - id) * part) })
  return [
    { ...after(0.98), created_by: Number(created_by), remarks: 'Could someone come before noon?' },
    { ...after(0.95), created_by: staff_id, remarks: 'I have had a look.', img_src: samplePhoto(sub_category!) },
  ].slice(0, id % 3 ? 1 : 2)
}

export function sampleHelpDesk() {
  const owners = sampleUsers().filter(({ role, flat_no }) => role === 'resident' && TOWERS.includes(flat_no![0]!))
  /** The newest first. */
  const complaints = times(COUNT, (n) => sampleComplaint(n, owners))
  /** The oldest of a complaint first. */
  const comments: StoredComment[] = complaints.flatMap(thread).map((comment, n) => ({ id: n + 1, ...comment }))
  for (const n of [9, 37, 58]) Object.assign(complaints[n]!, SPARSE)
  return { complaints, comments }
}
