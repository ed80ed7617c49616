import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { getRowsOrThrow } from '@/common/http/reply'
import { getSignedInUser } from '@/common/session/session'
import { appCache } from '@/common/society/appCache'
import type { UserEntry } from '@/common/society/records'

const CACHE_KEY = 'allUsersAndStaff'

/**
 * All users and staff whose password can be changed. If a name, a phone number or an e-mail address changes, call
 * `clearUsersAndStaffCache`, so that the list is loaded again.
 */
export const loadUsersAndStaff = () =>
  appCache.loadOnce(CACHE_KEY, () =>
    DataService.getRequest(encodedPath`usersDetails/${getSignedInUser().societyId}`).then(getRowsOrThrow<UserEntry>),
  )

export const clearUsersAndStaffCache = () => appCache.remove(CACHE_KEY)
