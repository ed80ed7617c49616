import { getSocietyDetails } from '../access/profile'
import { findById } from '../core/records'
import { refusal, type Call, type Routes, type Site } from '../core/route'
import { toUserEntry } from './records'

/** Family members are left out, because each unit is listed only under its owner or tenant. */
const listSocietyUsers = ({ user }: Call, site: Site) =>
  site.users.filter(({ societyId, role }) => societyId === user.societyId && role !== 'member').map(toUserEntry)

export const societyRoutes: Routes = {
  'GET main/society/:id': ({ params }, site) => {
    const society = findById(site.societies, params.id)
    return society ? { ...society, ...getSocietyDetails(site, society.id) } : refusal('There is no such society.')
  },
  'GET main/constantBySocietyAndUsers': (call, site) => {
    const { constantBySociety, constant } = site.society
    return { constantBySociety, constant, users: listSocietyUsers(call, site) }
  },
  'GET main/constantBySociety/:type': ({ params }, { society }) =>
    society.constantBySociety.filter(({ type }) => type === params.type),
  'GET main/usersbyfilter': listSocietyUsers,
  'GET main/flatCategoryBySociety': (_, { society }) => society.unitCategories,

  'GET main/getSocietyConfig/:id': (_, { society: { configuration } }) => {
    const { panic_phone, panic_email } = configuration
    return { panic_phone, panic_email, constant: JSON.stringify(configuration) }
  },
  'GET main/getSocietyConfigurations/:id': (_, { society }) => society.configuration,
}
