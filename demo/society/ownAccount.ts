import { openSession, type User } from '../accounts/people'
import { accountOf } from '../accounts/routes'
import { refusal, success, type Routes, type Site } from '../core/route'
import { userEntry } from './records'

const linkedTo = (user: User, site: Site) => site.users.filter(({ email }) => email === user.email)

export const ownAccountRoutes: Routes = {
  'GET main/getassociatedaccounts': ({ user }, site) => success(linkedTo(user, site).map(accountOf)),
  'POST main/switchaccount': ({ user, body }, site) => {
    const other = linkedTo(user, site).find(({ id }) => id === body.user_id)
    return other ? success(openSession(other)) : refusal('This account is not linked to yours.')
  },

  'GET main/userDetail': ({ user }, { society }) => ({ ...userEntry(user), home_away: society.homeAway[user.id] ?? 0 }),
  'PUT main/updateUser': ({ user, body }, { society }) => {
    society.homeAway[user.id] = body.home_away
    return success()
  },

  'POST main/appRegistered': () => success(),
  'POST main/appUnRegistered': () => success(),
  'GET main/userAppRegistered': () => success(),
  'GET main/userAppUnRegistered': () => success(),
}
