import { LAKEVIEW } from '../accounts/people'
import type { Site } from './route'

/**
 * Creates records separately for each site, when the site first needs them. So a test doesn't create samples that it
 * doesn't use.
 *
 *     export const visitors = perSite(createSampleVisitors)
 *     'GET visitor/count': (_, site) => success(visitors(site).length)
 */
export function perSite<T>(createRecords: (site: Site) => T): (site: Site) => T {
  const recordsBySite = new WeakMap<Site, T>()
  return (site) => {
    if (!recordsBySite.has(site)) recordsBySite.set(site, createRecords(site))
    return recordsBySite.get(site)!
  }
}

/** Like `perSite`, for records of the sample society Lakeview. For other societies the list is empty at first. */
export const lakeviewOnly = <Row>(createRecords: (site: Site) => Row[]) =>
  perSite((site) => (site.societyId === LAKEVIEW ? createRecords(site) : []))
