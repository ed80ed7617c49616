import { plainText, refusal, success, type Call, type Routes, type Site } from '../core/route'
import { userEntry } from './records'

/** Family members live in a unit, but it is listed under its owner or tenant. */
const usersOf = ({ user }: Call, site: Site) =>
  site.users.filter(({ societyId, role }) => societyId === user.societyId && role !== 'member').map(userEntry)

const ageingReport = () => plainText('Ageing report: no unit of the demo site has dues.')

export const societyRoutes: Routes = {
  'GET main/society/:id': ({ params }, site) => {
    const society = site.societies.find(({ id }) => id === Number(params.id))
    return society ? { ...society, Address: '14 Lake Road, Pune', data: '{}' } : refusal('There is no such society.')
  },
  'GET main/constantBySocietyAndUsers': (call, site) => {
    const { constantBySociety, constant } = site.society
    return { constantBySociety, constant, users: usersOf(call, site) }
  },
  'GET main/constantBySociety/:type': ({ params }, { society }) =>
    society.constantBySociety.filter(({ type }) => type === params.type),
  'GET main/usersbyfilter': usersOf,

  'GET main/getSocietyConfig/:id': (_, { society: { configuration } }) => {
    const { panic_phone, panic_email } = configuration
    return { panic_phone, panic_email, constant: JSON.stringify(configuration) }
  },
  'GET main/getSocietyConfigurations/:id': (_, { society }) => society.configuration,
  'GET main/getBillType/:id': (_, { society }) =>
    success(society.billTypes.map((type) => ({ ...type, custom_bill_config: '{"due_days":15}' }))),
  'GET main/:id/userbilltype': (_, { society }) => success(society.billTypes),
  'GET main/getAging': ageingReport,
  'GET main/v2/getAging': ageingReport,
}
