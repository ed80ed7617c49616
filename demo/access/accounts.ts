// Family members, activation, account groups and the staff's hierarchy.
import { sampleUsers, type User } from '../accounts/people'
import { unitsOf } from '../books/plans'
import { TRADES } from '../complaints/lookUps'
import { createCrudHandlers } from '../core/collection'
import { success, type Handler, type AnyRecord, type Routes } from '../core/route'
import { DAY, timestamp } from '../core/sample'
import { perSite, lakeviewOnly } from '../core/share'
import { fileAddress, storeFile } from '../files/routes'
import { userEntry } from '../society/records'

interface Row extends AnyRecord {
  id: number
}

const members = lakeviewOnly((): Row[] => [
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

const family = createCrudHandlers(members, {
  name: 'family member',
  filters: { resident: 'resident_id' },
  getRefusalReason: (row, others) =>
    row.phone_no && others.some(({ phone_no }) => phone_no === row.phone_no) && 'This mobile number is in use.',
  getComputedFields: (row, { user }) => ({ resident_id: row.resident_id ?? user.id }),
})

/** When the passwords were sent, by user id. */
const activations = perSite((site) => {
  const sent = unitsOf(site, sampleUsers()).filter(({ id }) => id % 3 === 1)
  return new Map(sent.map(({ id }) => [id, timestamp(-id * DAY)]))
})

const nonLoginUsers: Handler = ({ params: { text = '' } }, site) =>
  unitsOf(site)
    .filter(({ flat_no }) => flat_no.startsWith(text.toUpperCase()))
    .map((unit) => {
      const activated_at = activations(site).get(unit.id) ?? null
      const last_login = unit.id % 6 === 4 ? timestamp(-DAY) : null
      return { ...userEntry(unit), activated: activated_at ? '1' : '0', activated_at, last_login }
    })

const accountGroups = createCrudHandlers<Row>(
  perSite((): Row[] => [
    { id: 1, active: 1, users: ['several@demo.example', '9800000020'] },
    { id: 2, active: '0', users: ['admin@demo.example', 'resident@demo.example'] },
  ]),
  { name: 'account group', jsonFields: ['users'] },
)

const position = ({ id, name, designation_name, phone_no }: User, children: object[] = []) => {
  return { id, name, designation_name, phone_no, staff_type: TRADES[id] ?? null, children }
}

export const linkedPeopleRoutes: Routes = {
  'GET main/:society/:resident/members': family.list(),
  'POST main/addFamilyMember': family.add,
  'PUT main/updatefamilymember': family.update,
  'DELETE main/deleteFamilyMember/:id': family.remove,
  'POST main/uploadImage/:society': async ({ body }, site) =>
    success({ url: fileAddress(await storeFile(site, body.file)) }),

  'GET main/getNonLoginUsers': nonLoginUsers,
  'GET main/getNonLoginUsers/:text': nonLoginUsers,
  'POST main/sendPasswordToUsers': ({ body }, site) => {
    const units = unitsOf(site).filter(({ id }) => body.ids.includes(String(id)))
    for (const { id } of units) activations(site).set(id, timestamp())
    return success(units.map(({ flat_no }) => `${flat_no}: the password has been sent.`))
  },

  'GET main/getuseraccountgroup': accountGroups.list(),
  'POST main/adduseraccountgroup': accountGroups.add,
  'PUT main/updateuseraccountgroup': accountGroups.update,

  'GET main/getStaffHierarchy': ({ user }, { users }) => {
    const withRole = (role: string) => users.filter((one) => one.societyId === user.societyId && one.role === role)
    const below = (roles: string[]): object[] =>
      withRole(roles[0] ?? '').map((one, n) => position(one, n ? [] : below(roles.slice(1))))
    return below(['admin', 'supervisor', 'groundstaff'])
  },
}
