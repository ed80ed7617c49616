import { DataService } from '../http/DataService'
import { readSession } from '../session/session'

const cachedValues = new Map<string, unknown>()
let cachedAccount: string | undefined

/**
 * Returns the cache. Another account can sign in without a reload of the page, so the cache is cleared if the account
 * has changed. While nobody is signed in, it is kept for a form that is still open and needs its choices.
 */
function getCacheOfCurrentAccount(): Map<string, unknown> {
  const user = readSession()
  const account = user ? `${user.societyId}/${user.id}` : cachedAccount
  if (account !== cachedAccount) cachedValues.clear()
  cachedAccount = account
  return cachedValues
}

/** Data that screens share until the page is closed or another account signs in. */
export const appCache = {
  get: <T>(key: string) => getCacheOfCurrentAccount().get(key) as T | undefined,
  put: (key: string, value: unknown) => void getCacheOfCurrentAccount().set(key, value),
  remove: (key: string) => void getCacheOfCurrentAccount().delete(key),
  removeAll: () => cachedValues.clear(),

  /** Loads a value once for all callers. If loading fails or returns nothing, the next call tries again. */
  loadOnce<T>(key: string, load: () => Promise<T>): Promise<T> {
    const cachedValue = appCache.get<T | Promise<T>>(key)
    if (cachedValue !== undefined) return Promise.resolve(cachedValue)

    const pendingLoad = load()
    const storeResult = (value?: T) => appCache.get(key) === pendingLoad && appCache.put(key, value)
    appCache.put(key, pendingLoad)
    pendingLoad.then(storeResult, () => storeResult())
    return pendingLoad
  },

  async reload<Staff>(name: string): Promise<Staff[] | undefined> {
    if (name !== 'ALL_STAFF') return undefined
    const staff = await DataService.getRequest<Staff[]>('getAllStaff')
    if (!Array.isArray(staff)) return undefined
    appCache.put('allStaffs', staff)
    return staff
  },
}
