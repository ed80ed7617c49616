import { getProfile, updateProfile } from '../access/profile'
import { updateNonUnitUser } from '../access/roles'
import { openSession, type User } from '../accounts/people'
import { toAccount } from '../accounts/routes'
import { acknowledge, refusal, success, type Routes, type Site } from '../core/route'
import { updateUnit } from '../units/register'
import { toUserEntry } from './records'

const findLinkedUsers = (user: User, site: Site) => site.users.filter(({ email }) => email === user.email)

export const ownAccountRoutes: Routes = {
  'GET main/getassociatedaccounts': ({ user }, site) => success(findLinkedUsers(user, site).map(toAccount)),
  'POST main/switchaccount': ({ user, body }, site) => {
    const linkedUser = findLinkedUsers(user, site).find(({ id }) => id === body.user_id)
    return linkedUser
      ? success(openSession(linkedUser), 'The account has been switched.')
      : refusal('This account is not linked to yours.')
  },

  'GET main/userDetail': ({ user }, site) => ({
    ...toUserEntry(user),
    ...getProfile(site, user),
    home_away: site.society.homeAway[user.id] ?? 0,
  }),
  'PUT main/updateUser': ({ user, body }, site) => {
    if ('notifySettings' in body) return updateProfile(site, user, body)
    if ('group_id' in body) return updateNonUnitUser(site, body)
    if ('flatNo' in body || 'tower' in body) return updateUnit(site, body)
    site.society.homeAway[user.id] = body.home_away
    return success(undefined, 'Your profile has been updated.')
  },

  'POST main/appRegistered': acknowledge('The device has been registered.'),
  'POST main/appUnRegistered': acknowledge('The device has been removed.'),
  'GET main/userAppRegistered': acknowledge('The device has been registered.'),
  'GET main/userAppUnRegistered': acknowledge('The device has been removed.'),
}
