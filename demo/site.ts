import { LAKEVIEW, OAKWOOD, sampleUsers, SOCIETIES } from './accounts/people'
import { sampleHelpDesk } from './complaints/history'
import type { Site } from './core/route'
import { share } from './core/share'
import { sampleComments } from './maintenance/comments'
import { sampleForms } from './maintenance/forms'
import { sampleGraph } from './maintenance/sampleGraph'
import { sampleSiteRecords } from './maintenance/sites'
import { sampleNotifications } from './notifications/routes'
import { oakwoodSociety, sampleSociety } from './society/records'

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

/** Oakwood has a society record and shares of its own. The rest, such as the people, is the same for all. */
const oakwood = share((site): Site => {
  return Object.create(site, { societyId: { value: OAKWOOD }, society: { value: oakwoodSociety() } })
})

/** The records that the people of a society see. */
export const siteOf = (site: Site, societyId: number) => (societyId === OAKWOOD ? oakwood(site) : site)
