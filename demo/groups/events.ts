// The older API for events, and for groups with their members.
import { isDayBetween } from '../core/records'
import { refusal, success, type Handler, type AnyRecord, type Routes } from '../core/route'
import { dateInMonth } from '../core/sampleHelpers'
import { perSite, lakeviewOnly } from '../core/perSite'
import { getSamplePhotoPath, storeFile } from '../files/routes'

const createEvent = (title: string, venue: string, date: number, otherFields: AnyRecord = {}) => ({
  title,
  venue,
  from_date: `${dateInMonth(0, date)} 17:00:00`,
  end_date: `${dateInMonth(0, date)} 20:00:00`,
  ...otherFields,
})

const events = lakeviewOnly((): AnyRecord[] => [
  createEvent('Farmers market', 'Garden', 6, {
    desciption: 'Fruit and greens from nearby farms.',
    image: getSamplePhotoPath('Market'),
  }),
  createEvent('Birthday party', 'Clubhouse', 14, { flat_no: 'A-101', remarks: 'About forty guests' }),
  createEvent('Yoga for all', 'Terrace of tower B', 22, { end_date: null }),
])

const GROUPS = ['Cultural Committee', 'Sports Club'].map((name, n) => ({ id: n + 1, name }))
const memberIdsByGroup = perSite((): Record<string, number[]> => ({ 1: [4, 105, 109], 2: [112, 140] }))

const listUsersByMembership =
  (isMember: boolean): Handler =>
  ({ params }, site) => {
    const memberIds = memberIdsByGroup(site)[params.id!]
    if (!memberIds) return refusal('There is no such group.')
    const users = site.users.filter(
      ({ id, flat_no, societyId }) => flat_no && societyId === site.societyId && memberIds.includes(id) === isMember,
    )
    return success(users.map(({ id, name, flat_no }) => ({ id, name, flat_no })))
  }

export const eventRoutes: Routes = {
  'GET main/eventByDate/:from/:to': ({ params }, site) =>
    events(site).filter(({ from_date }) => isDayBetween(from_date, params.from, params.to)),
  'GET main/eventByFlat/:unit': ({ params }, site) => events(site).filter(({ flat_no }) => flat_no === params.unit),
  'POST main/addEvent': async ({ body }, site) => {
    const { fromDate, endDate, ...rest } = JSON.parse(body.event)
    const image = body.file && (await storeFile(site, body.file))
    events(site).push({ ...rest, from_date: fromDate, end_date: endDate, image })
    return success(undefined, 'The event has been added.')
  },
  'GET main/groups': () => GROUPS,
  'GET main/group/:id/users': listUsersByMembership(true),
  'GET main/group/:id/notUser': listUsersByMembership(false),
  'POST main/addUsersTogroup': ({ body }, site) => {
    memberIdsByGroup(site)[body.groupId]?.push(...body.userId)
    return success(undefined, 'The users have been added.')
  },
  'DELETE main/removeUsersFromgroup': ({ query: { groupId, userId } }, site) => {
    memberIdsByGroup(site)[groupId] = memberIdsByGroup(site)[groupId]!.filter(
      (id) => !userId.split(',').includes(String(id)),
    )
    return success(undefined, 'The users have been removed.')
  },
}
