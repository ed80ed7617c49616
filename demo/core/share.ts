import { LAKEVIEW } from '../accounts/people'
import type { Site } from './route'

/**
 * An area's own records. Each site gets them when it first asks, so no test pays for samples that it does not use.
 *
 *     export const visitors = share(sampleVisitors)
 *     'GET visitor/count': (_, site) => success(visitors(site).length)
 */
export function share<T>(sample: (site: Site) => T): (site: Site) => T {
  const made = new WeakMap<Site, T>()
  return (site) => {
    if (!made.has(site)) made.set(site, sample(site))
    return made.get(site)!
  }
}

/** The same for what is Lakeview's own: its units, people and places. Another society begins without any. */
export const shareOfLakeview = <Row>(sample: (site: Site) => Row[]) =>
  share((site) => (site.societyId === LAKEVIEW ? sample(site) : []))
