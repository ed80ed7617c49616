import { sampleUsers, SOCIETIES } from './accounts/people'
import { sampleSignIns } from './accounts/routes'
import { sampleHelpDesk } from './complaints/history'
import type { Site } from './core/route'
import { sampleComments } from './maintenance/comments'
import { sampleForms } from './maintenance/forms'
import { sampleGraph } from './maintenance/sampleGraph'
import { sampleSiteRecords } from './maintenance/sites'
import { sampleNotifications } from './notifications/routes'
import { sampleSociety } from './society/records'

/** The state that every demo site starts from. */
export function sampleSite(): Site {
  const graph = sampleGraph()
  return {
    societies: structuredClone(SOCIETIES),
    society: sampleSociety(),
    users: sampleUsers(),
    signIns: sampleSignIns(),
    files: new Map(),
    siteRecords: sampleSiteRecords(),
    graph,
    comments: sampleComments(graph),
    forms: sampleForms(),
    notifications: sampleNotifications(),
    helpDesk: sampleHelpDesk(),
  }
}
