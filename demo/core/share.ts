import { LAKEVIEW } from '../accounts/people'
import type { Site } from './route'

/**
 * An area's own records. Each site gets them when it first asks, so no test pays for samples that it does not use.
 *
 *     export const visitors = share(sampleVisitors)
 *     'GET visitor/count': (_, site) => success(visitors(site).length)
 */
export function perSite<T>(createRecords: (site: Site) => T): (site: Site) => T {
  const recordsBySite = new WeakMap<Site, T>()
  return (site) => {
    if (!recordsBySite.has(site)) recordsBySite.set(site, createRecords(site))
    return recordsBySite.get(site)!
  }
}

/** The same for what is Lakeview's own: its units, people and places. Another society begins without any. */
export const lakeviewOnly = <Row>(createRecords: (site: Site) => Row[]) =>
  perSite((site) => (site.societyId === LAKEVIEW ? createRecords(site) : []))
