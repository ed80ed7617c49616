import type { SiteId } from '@/common/session/sessionRecord'
import { LAKEVIEW, sampleUsers, SOCIETIES } from './accounts/people'
import { sampleHelpDesk } from './complaints/history'
import type { Site } from './core/route'
import { perSite } from './core/share'
import { sampleComments } from './maintenance/comments'
import { sampleForms } from './maintenance/forms'
import { sampleGraph } from './maintenance/sampleGraph'
import { sampleSiteRecords } from './maintenance/sites'
import { sampleNotifications } from './notifications/routes'
import { sampleSociety, smallSociety } from './society/records'

const SAMPLE_CREATORS: { [Name in keyof Site]: (site: Site) => Site[Name] } = {
  societyId: () => LAKEVIEW,
  societies: () => structuredClone(SOCIETIES),
  society: sampleSociety,
  users: sampleUsers,
  files: () => new Map(),
  siteRecords: sampleSiteRecords,
  graph: sampleGraph,
  comments: ({ graph }) => sampleComments(graph),
  forms: sampleForms,
  notifications: sampleNotifications,
  helpDesk: sampleHelpDesk,
}

/** The state that every demo site starts from. Each member is made when it is first read. */
export function sampleSite(): Site {
  const site = {} as Site
  for (const [name, createSample] of Object.entries(SAMPLE_CREATORS)) {
    let sampleValue: unknown
    Object.defineProperty(site, name, { get: () => (sampleValue ??= createSample(site)), set: (value) => (sampleValue = value) })
  }
  return site
}

/** What another society has of its own, beside its shares. The rest, such as the people, is the same for all. */
function createOtherSite(site: Site, societyId: SiteId): Site {
  const ownRecords = { societyId, society: smallSociety(), helpDesk: { complaints: [], comments: [] }, notifications: [] }
  return Object.create(site, Object.getOwnPropertyDescriptors(ownRecords))
}

const otherSites = perSite((site) => {
  const otherSocieties = SOCIETIES.filter(({ id }) => id !== LAKEVIEW)
  return new Map<number, Site>(otherSocieties.map(({ id }) => [id, createOtherSite(site, id)]))
})

/** The records that the people of a society see. */
export function getSocietySite(site: Site, societyId: number): Site {
  const lakeview: Site = site.societyId === LAKEVIEW ? site : Object.getPrototypeOf(site)
  return otherSites(lakeview).get(societyId) ?? lakeview
}
