// Family members, activation, account groups and the staff's hierarchy.
import { createSampleUsers, type User } from '../accounts/people'
import { getUnits } from '../books/plans'
import { NATURE_BY_STAFF_ID } from '../complaints/lookUps'
import { createCrudHandlers } from '../core/crudHandlers'
import { success, type Handler, type AnyRecord, type Routes } from '../core/route'
import { DAY, timestamp } from '../core/sampleHelpers'
import { perSite, lakeviewOnly } from '../core/perSite'
import { getFileUrl, storeFile } from '../files/routes'
import { toUserEntry } from '../society/records'

interface Row extends AnyRecord {
  id: number
}

const familyMembers = lakeviewOnly((): Row[] => [
  {
    id: 5,
    resident_id: 4,
    name: 'Rohan Desai',
    relation: 'Son',
    phone_no: '9800000005',
    email: 'member@demo.example',
    activated_at: timestamp(-90 * DAY),
  },
  {
    id: 900,
    resident_id: 4,
    name: 'Kamala Desai',
    relation: 'Aunt',
    phone_no: null,
    email: 'kamala@demo.example',
    activated_at: null,
  },
  {
    id: 901,
    resident_id: 6,
    name: 'Salim Khan',
    relation: 'Spouse',
    phone_no: '9811100901',
    email: null,
    activated_at: null,
  },
])

const familyMemberHandlers = createCrudHandlers(familyMembers, {
  name: 'family member',
  filters: { resident: 'resident_id' },
  getRefusalReason: (row, others) =>
    row.phone_no && others.some(({ phone_no }) => phone_no === row.phone_no) && 'This mobile number is in use.',
  getComputedFields: (row, { user }) => ({ resident_id: row.resident_id ?? user.id }),
})

/** When the passwords were sent, by user id. */
const passwordSentTimes = perSite((site) => {
  const activatedUnits = getUnits(site, createSampleUsers()).filter(({ id }) => id % 3 === 1)
  return new Map(activatedUnits.map(({ id }) => [id, timestamp(-id * DAY)]))
})

const listActivations: Handler = ({ params: { text = '' } }, site) =>
  getUnits(site)
    .filter(({ flat_no }) => flat_no.startsWith(text.toUpperCase()))
    .map((unit) => {
      const activated_at = passwordSentTimes(site).get(unit.id) ?? null
      const last_login = unit.id % 6 === 4 ? timestamp(-DAY) : null
      return { ...toUserEntry(unit), activated: activated_at ? '1' : '0', activated_at, last_login }
    })

const accountGroupHandlers = createCrudHandlers<Row>(
  perSite((): Row[] => [
    { id: 1, active: 1, users: ['several@demo.example', '9800000020'] },
    { id: 2, active: '0', users: ['admin@demo.example', 'resident@demo.example'] },
  ]),
  { name: 'account group', jsonFields: ['users'] },
)

const createPosition = ({ id, name, designation_name, phone_no }: User, children: object[] = []) => {
  return { id, name, designation_name, phone_no, staff_type: NATURE_BY_STAFF_ID[id] ?? null, children }
}

export const linkedPeopleRoutes: Routes = {
  'GET main/:society/:resident/members': familyMemberHandlers.list(),
  'POST main/addFamilyMember': familyMemberHandlers.add,
  'PUT main/updatefamilymember': familyMemberHandlers.update,
  'DELETE main/deleteFamilyMember/:id': familyMemberHandlers.remove,
  'POST main/uploadImage/:society': async ({ body }, site) =>
    success({ url: getFileUrl(await storeFile(site, body.file)) }),

  'GET main/getNonLoginUsers': listActivations,
  'GET main/getNonLoginUsers/:text': listActivations,
  'POST main/sendPasswordToUsers': ({ body }, site) => {
    const units = getUnits(site).filter(({ id }) => body.ids.includes(String(id)))
    for (const { id } of units) passwordSentTimes(site).set(id, timestamp())
    return success(units.map(({ flat_no }) => `${flat_no}: the password has been sent.`))
  },

  'GET main/getuseraccountgroup': accountGroupHandlers.list(),
  'POST main/adduseraccountgroup': accountGroupHandlers.add,
  'PUT main/updateuseraccountgroup': accountGroupHandlers.update,

  'GET main/getStaffHierarchy': ({ user }, { users }) => {
    const getUsersWithRole = (role: string) =>
      users.filter((one) => one.societyId === user.societyId && one.role === role)
    const createPositions = (roles: string[]): object[] =>
      getUsersWithRole(roles[0] ?? '').map((one, n) => createPosition(one, n ? [] : createPositions(roles.slice(1))))
    return createPositions(['admin', 'supervisor', 'groundstaff'])
  },
}
