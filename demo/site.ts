import type { SiteId } from '@/common/session/sessionRecord'
import { LAKEVIEW, sampleUsers, SOCIETIES } from './accounts/people'
import { sampleHelpDesk } from './complaints/history'
import type { Site } from './core/route'
import { share } from './core/share'
import { sampleComments } from './maintenance/comments'
import { sampleForms } from './maintenance/forms'
import { sampleGraph } from './maintenance/sampleGraph'
import { sampleSiteRecords } from './maintenance/sites'
import { sampleNotifications } from './notifications/routes'
import { sampleSociety, smallSociety } from './society/records'

const SAMPLES: { [Name in keyof Site]: (site: Site) => Site[Name] } = {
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
  for (const [name, sample] of Object.entries(SAMPLES)) {
    let made: unknown
    Object.defineProperty(site, name, { get: () => (made ??= sample(site)), set: (value) => (made = value) })
  }
  return site
}

/** What another society has of its own, beside its shares. The rest, such as the people, is the same for all. */
function neighbour(site: Site, societyId: SiteId): Site {
  const own = { societyId, society: smallSociety(), helpDesk: { complaints: [], comments: [] }, notifications: [] }
  return Object.create(site, Object.getOwnPropertyDescriptors(own))
}

const neighbours = share((site) => {
  const others = SOCIETIES.filter(({ id }) => id !== LAKEVIEW)
  return new Map<number, Site>(others.map(({ id }) => [id, neighbour(site, id)]))
})

/** The records that the people of a society see. */
export function siteOf(site: Site, societyId: number): Site {
  const lakeview: Site = site.societyId === LAKEVIEW ? site : Object.getPrototypeOf(site)
  return neighbours(lakeview).get(societyId) ?? lakeview
}
