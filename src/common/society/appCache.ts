import { DataService } from '../http/DataService'
import { readSession } from '../session/session'

const values = new Map<string, unknown>()
let owner: string | undefined

/**
 * The cache, emptied when another account signs in: inside the page, that does not reload it. As long as nobody is signed
 * in, a form that is still open keeps what it chooses from.
 */
function getValidCache(): Map<string, unknown> {
  const user = readSession()
  const account = user ? `${user.societyId}/${user.id}` : owner
  if (account !== owner) values.clear()
  owner = account
  return values
}

/** What screens keep for each other while the page and the session last. */
export const appCache = {
  get: <T>(key: string) => getValidCache().get(key) as T | undefined,
  put: (key: string, value: unknown) => void getValidCache().set(key, value),
  remove: (key: string) => void getValidCache().delete(key),
  removeAll: () => values.clear(),

  /** Loads a value once for all who ask. A load that fails or brings nothing is tried again by the next one. */
  loadOnce<T>(key: string, load: () => Promise<T>): Promise<T> {
    const kept = appCache.get<T | Promise<T>>(key)
    if (kept !== undefined) return Promise.resolve(kept)

    const loading = load()
    const keep = (value?: T) => appCache.get(key) === loading && appCache.put(key, value)
    appCache.put(key, loading)
    loading.then(keep, () => keep())
    return loading
  },

  /** Fetches the staff list anew and keeps it as "allStaffs". No other name can be reloaded. */
  async reload<Staff>(name: string): Promise<Staff[] | undefined> {
    if (name !== 'ALL_STAFF') return undefined
    const staff = await DataService.getRequest<Staff[]>('getAllStaff')
    if (!Array.isArray(staff)) return undefined
    appCache.put('allStaffs', staff)
    return staff
  },
}
