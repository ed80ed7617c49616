import type { SiteId } from '@/common/session/sessionRecord'
import { LAKEVIEW, createSampleUsers, SOCIETIES } from './accounts/people'
import { createSampleHelpDesk } from './complaints/sampleComplaints'
import type { Site } from './core/route'
import { perSite } from './core/perSite'
import { createSampleComments } from './maintenance/comments'
import { createSampleForms } from './maintenance/forms'
import { createSampleGraph } from './maintenance/sampleGraph'
import { createSampleSiteRecords } from './maintenance/sites'
import { createSampleNotifications } from './notifications/routes'
import { createSampleSociety, createSmallSociety } from './society/records'

const SAMPLE_CREATORS: { [Name in keyof Site]: (site: Site) => Site[Name] } = {
  societyId: () => LAKEVIEW,
  societies: () => structuredClone(SOCIETIES),
  society: createSampleSociety,
  users: createSampleUsers,
  files: () => new Map(),
  siteRecords: createSampleSiteRecords,
  graph: createSampleGraph,
  comments: ({ graph }) => createSampleComments(graph),
  forms: createSampleForms,
  notifications: createSampleNotifications,
  helpDesk: createSampleHelpDesk,
}

/** The records with which every demo site starts. Each kind of records is created when it is first read. */
export function createSampleSite(): Site {
  const site = {} as Site
  for (const [name, createSample] of Object.entries(SAMPLE_CREATORS)) {
    let sampleValue: unknown
    Object.defineProperty(site, name, {
      get: () => (sampleValue ??= createSample(site)),
      set: (value) => (sampleValue = value),
    })
  }
  return site
}

/** The site of another society. It inherits all records that are not in `ownRecords`, such as the users. */
function createOtherSite(site: Site, societyId: SiteId): Site {
  const ownRecords = {
    societyId,
    society: createSmallSociety(),
    helpDesk: { complaints: [], comments: [] },
    notifications: [],
  }
  return Object.create(site, Object.getOwnPropertyDescriptors(ownRecords))
}

const otherSites = perSite((site) => {
  const otherSocieties = SOCIETIES.filter(({ id }) => id !== LAKEVIEW)
  return new Map<number, Site>(otherSocieties.map(({ id }) => [id, createOtherSite(site, id)]))
})

/** The records that the users of a society can see. */
export function getSocietySite(site: Site, societyId: number): Site {
  const lakeview: Site = site.societyId === LAKEVIEW ? site : Object.getPrototypeOf(site)
  return otherSites(lakeview).get(societyId) ?? lakeview
}
